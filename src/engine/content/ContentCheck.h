// Checks for faults in content files that load without an error. Used by Content::CheckAll.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

// Marks a method that must be called by a clip of the animator on the same object.
//
//   type.Method("Animator_OnFinishClosing", &Self::Animator_OnFinishClosing).With(New<AwaitedCall>());
class AwaitedCall final : public Mark {
  QORV_TYPE(AwaitedCall, Mark)
};

// Reports clip events that call a method which no component has, and AwaitedCall methods that no clip calls. A screen
// with such a fault may never open or close.
std::vector<std::string> CheckTree(const SceneObject& a_tree);

// Reports names that occur twice in one JSON object, where the second value would silently replace the first.
std::vector<std::string> CheckNames(std::string a_text);

}  // namespace qorv
