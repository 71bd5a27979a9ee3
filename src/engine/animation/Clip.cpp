/*
 * Describes clips to the type system and, after loading or a change, brings them into the sorted
 * form that playback relies on.
 */
#include "engine/animation/Clip.h"

#include <algorithm>

#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(ClipEvent) {
  type.Namespace("Engine");
  QORV_FIELDS(time, call, with);
}
QORV_DESCRIBE_STRUCT(ClipSwap) {
  type.Namespace("Engine");
  QORV_FIELDS(time, to);
}
QORV_DESCRIBE(Clip) {
  type.Namespace("Engine");
  QORV_FIELDS(name, length, curves, swaps, events);
  QORV_METHODS(OnAfterDeserialize);
}

void Clip::OnAfterDeserialize() {
  // Stable, so events of the same time keep the order in which they were written.
  std::ranges::stable_sort(events, {}, &ClipEvent::time);
  // The length only grows, so an authored length beyond the last key remains.
  if (!events.empty()) length = std::max(length, events.back().time);
  for (const auto& [path, curve] : curves) length = std::max(length, curve.Length());
  for (auto& [path, list] : swaps) {
    std::ranges::stable_sort(list, {}, &ClipSwap::time);
    length = std::max(length, list.empty() ? 0 : list.back().time);
  }
  if (!name.empty()) SetName(name);
}

}  // namespace qorv
