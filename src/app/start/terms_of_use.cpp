#include "app/start/terms_of_use.h"

#include "core/assets/resources.h"
#include "core/base/engine_extensions.h"
#include "core/base/setting_manager.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(TermsOfUse)

Ref<TermsOfUse> TermsOfUse::OPEN(const GameObject& parent) {
  const GameObject panel = copy(Resources::Load<SceneObject>("TermsOfUse"), parent ? parent : findObject("PopCanvas"));
  panel->setActive(true);
  return panel->getInChildren<TermsOfUse>();
}

void TermsOfUse::Close() { destroy(object()); }

// Splits the document into paragraphs, at empty lines.
void TermsOfUse::onCreated() {
  const std::string document = isTermsOfUse ? "desc_tos" : "desc_cud";
  std::string rest =
      EngineExtensions::readStreamingFile(document + "_" + SettingManager::Instance()->getLocalString() + ".txt");
  std::erase(rest, '\r');
  for (std::size_t begin = 0; begin < rest.size();) {
    const std::size_t end = std::min(rest.find("\n\n", begin), rest.size());
    const GameObject paragraph = copy(text, contents);
    paragraph->get<Text>()->setText(rest.substr(begin, end - begin));
    paragraph->setActive(true);
    begin = end + 2;
  }
}
