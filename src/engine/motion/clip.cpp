#include "engine/motion/clip.h"

#include "engine/base/text.h"
#include "engine/data/record_asset.h"
#include "engine/motion/animator.h"

namespace engine {

REGISTER_ASSET(Clip, "clip")

std::unique_ptr<Clip> Clip::read(std::string_view bytes, const std::string& path) {
  std::unique_ptr<Clip> clip = readRecordAsset<Clip>(bytes, path);
  if (clip && clip->name.empty()) clip->name = lastPart(path);
  return clip;
}

std::unique_ptr<AnimatorController> AnimatorController::read(std::string_view bytes, const std::string& path) {
  return readRecordAsset<AnimatorController>(bytes, path);
}

}  // namespace engine
