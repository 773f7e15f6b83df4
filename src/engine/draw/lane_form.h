// The kinds of processor for which the loops over pixels are built by name. All give the same pixels.
#pragma once

namespace engine {

enum class LaneForm { plain, avx2, avx512 };

inline LaneForm widestLaneForm() {
  __builtin_cpu_init();
  if (__builtin_cpu_supports("avx512bw") && __builtin_cpu_supports("avx512vl")) return LaneForm::avx512;
  return __builtin_cpu_supports("avx2") ? LaneForm::avx2 : LaneForm::plain;
}
inline LaneForm laneForm = widestLaneForm();

}  // namespace engine
