// An animation of a tree of objects: numbers that follow curves, sprites that change, and methods that are called at
// given times. Played by the states of an AnimatorGraph and by ClipPlayer. Written directly in the field that uses it,
// or as a `.data` file:
//
//   { "type": "Clip", "curves": {"#Icon.at.y": [[0, 0], [0.3, 120]], "#/FadeGroup.opacity": [[0, 0], [0.2, 1]]},
//     "swaps": {"#Icon/Picture.sprite": [[0, "@Icons/open"], [0.1, "@Icons/shut"]]},
//     "events": [[0, "OnOpenBegin"], [0.3, "Animator_AddItem", 2]] }
//
// Paths are relative to the animator's object, see TreePath.h.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/animation/Curve.h"
#include "engine/content/Asset.h"
#include "foundation/types/Value.h"

namespace qorv {

class Sprite;

struct ClipEvent {
  QORV_STRUCT(ClipEvent)
  float time = 0;
  std::string call;  // method to call on every component of the animator's object that has it
  Value with;        // argument: empty, a number, a bool or a string
  bool operator==(const ClipEvent&) const = default;
};

struct ClipSwap {
  QORV_STRUCT(ClipSwap)
  float time = 0;
  Ref<Sprite> to;
  bool operator==(const ClipSwap&) const = default;
};

class Clip final : public DataAsset {
  QORV_TYPE(Clip, DataAsset)
 public:
  Clip() = default;

  std::string name;  // if empty, the name of the file or of the state that contains the clip
  float length = 0;  // seconds; extended to the last key and event
  std::map<std::string, Curve> curves;
  std::map<std::string, std::vector<ClipSwap>> swaps;
  std::vector<ClipEvent> events;  // sorted by time

  // Must be called after code has changed the fields.
  void OnAfterDeserialize();
};

}  // namespace qorv
