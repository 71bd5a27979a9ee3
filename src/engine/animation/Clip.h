// A movement of a tree over time: numbers that follow curves, pictures and switches that change, and calls at set
// moments. States of an AnimatorGraph play clips, and so does a ClipPlayer. Written where it is used, or as a `.data`
// file of its own:
//
//   { "type": "Clip", "curves": {"#Icon.at.y": [[0, 0], [0.3, 120]], "#/FadeGroup.opacity": [[0, 0], [0.2, 1]]},
//     "swaps": {"#Icon/Picture.sprite": [[0, "@Icons/open"], [0.1, "@Icons/shut"]]},
//     "events": [[0, "OnOpenBegin"], [0.3, "Animator_AddItem", 2]] }
//
// Paths start at the object of the animator: TreePath.h.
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
  std::string call;  // of every component on the animator's own object that has it
  Value with;        // none, or a number, truth value or text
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

  std::string name;  // none: that of its file, or of the state that it is written in
  float length = 0;  // seconds; at least up to the last key and event
  std::map<std::string, Curve> curves;
  std::map<std::string, std::vector<ClipSwap>> swaps;
  std::vector<ClipEvent> events;  // by time

  // After the fields were filled by code.
  void OnAfterDeserialize();
};

}  // namespace qorv
