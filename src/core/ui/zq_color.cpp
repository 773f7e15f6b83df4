#include "core/ui/zq_color.h"

#include "engine/base/format.h"

std::uint32_t ZQColor::GetColorUInt(Color c) { return List.at(std::size_t(c)); }

std::string ZQColor::GetColorHex(Color c) { return "#" + engine::toText(GetColorUInt(c), "X"); }

std::string ZQColor::SetColorHtml(Color c, const std::string& content) {
  return "<color=" + GetColorHex(c) + ">" + content + "</color>";
}

engine::Color ZQColor::GetColor(Color c, float alpha) {
  // Rounds the alpha down to a multiple of 1/255, the precision of the other components.
  return engine::Color::rgb(GetColorUInt(c) >> 8, float(int(alpha * 255)) / 255);
}
