// What loads without an error and is wrong all the same: for Content::CheckAll.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

// Marks a method that somebody waits for: an animator beside the component has to call it at some time.
//
//   type.Method("Animator_OnFinishClosing", &Self::Animator_OnFinishClosing).With(New<AwaitedCall>());
class AwaitedCall final : public Mark {
  QORV_TYPE(AwaitedCall, Mark)
};

// Calls of clips that nobody takes, and awaited calls that no clip makes: such a screen never opens or closes.
std::vector<std::string> CheckTree(const SceneObject& a_tree);

// Members that a JSON text gives twice: the later one wins.
std::vector<std::string> CheckNames(std::string a_text);

}  // namespace qorv
