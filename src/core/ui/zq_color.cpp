#include "core/ui/zq_color.h"

#include "engine/base/format.h"

std::uint32_t ZQColor::GetColorUInt(Color c) { return List.at(std::size_t(c)); }

std::string ZQColor::GetColorHex(Color c) { return "#" + engine::toText(GetColorUInt(c), "X"); }

std::string ZQColor::SetColorHtml(Color c, const std::string& content) {
  return "<color=" + GetColorHex(c) + ">" + content + "</color>";
}

engine::Color ZQColor::GetColor(Color c, float alpha) {
  // The alpha has 256 steps, like the others.
  return engine::Color::rgb(GetColorUInt(c) >> 8, float(int(alpha * 255)) / 255);
}
