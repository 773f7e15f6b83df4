#include "core/ui/text_manager.h"

#include "core/tables/lang.h"
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"

using namespace engine;

REGISTER(TextManager)

void TextManager::onCreated() {
  const std::string pattern = Lang::MSG(key);
  if (pattern.empty()) logWarning(object().path() + ": there is no text " + key);
  const std::vector<FormatArgument> arguments(parameters.begin(), parameters.end());
  if (const Ref<TextInput> input = object().get<TextInput>())
    return input->setPlaceholder(formatAll(pattern, arguments));
  const Ref<Text> label = object().get<Text>();
  label->setText(formatAll(pattern, arguments));
  if (pattern.empty()) label->setMissingKey(key);
}
