// Called when a sound has ended, or at once when there was nothing to play: with the object that it was on (may be
// none) and the name of its group.
#pragma once

#include <functional>
#include <string>

namespace qorv {

class SceneObject;

using ClipFinishedCallback = std::function<void(SceneObject* a_object, const std::string& a_group)>;

}  // namespace qorv
