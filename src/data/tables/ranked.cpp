/*
 * Builds the coloured names and quoted descriptions of ranked things.
 */
#include "data/tables/ranked.h"

#include "core/tables/lang.h"
#include "core/ui/ui_define.h"
#include "engine/base/random.h"
#include "engine/base/utf16.h"

std::string inRankColor(int rank, const std::string& text) {
  return "<color='" + UIDefine::GET_RANK_COLOR_STRING(rank) + "'>" + text + "</color>";
}

std::string quotedDescription(int rank, const std::string& text, const std::string& commonTexts) {
  // A text of a single character counts as no description.
  if (engine::utf16Length(text) > 1) return inRankColor(rank, '"' + text + '"');
  // Picked anew with each call, and without the rank's colour.
  return '"' + Lang::MSG(commonTexts + std::to_string(engine::randomInt(0, 3))) + '"';
}
