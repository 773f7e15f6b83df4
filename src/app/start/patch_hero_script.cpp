#include "app/start/patch_hero_script.h"

#include <algorithm>

#include "core/tables/lang.h"
#include "engine/base/split.h"

using engine::split;

namespace {
const TableFile<PatchHeroQAScript> questions("patch_hero_qa");
const TableFile<PatchHeroTitleScript> titles("patch_hero_title");
}  // namespace

void PatchHeroQAScript::read(Cells& row) {
  row.read(id);
  row.read(question_type);
  row.skip(2);  // columns of texts, which are read by their keys
  row.read(answer1_hero);
  row.skip();
  row.read(answer2_hero);
}

std::string PatchHeroQAScript::text(const char* property) const {
  return Lang::MSG_PATCH(GET_SCRIPT_NAME(), property, id);
}

std::vector<int> PatchHeroQAScript::GetQuestionTypeList() {
  std::vector<int> types;
  for (const auto& row : GET_LIST())
    if (std::ranges::count(types, row->question_type) == 0) types.push_back(row->question_type);
  return types;
}

std::vector<TableRow<PatchHeroQAScript>> PatchHeroQAScript::Get(int question_type) {
  std::vector<TableRow<PatchHeroQAScript>> rows;
  std::ranges::copy_if(GET_LIST(), std::back_inserter(rows),
                       [question_type](const auto& row) { return row->question_type == question_type; });
  return rows;
}

std::vector<std::string> PatchHeroTitleScript::desc() const {
  return split<std::string>(Lang::MSG_PATCH(GET_SCRIPT_NAME(), "desc", id), ';');
}

std::string PatchHeroTitleScript::result() const { return Lang::MSG_PATCH(GET_SCRIPT_NAME(), "result", id); }
