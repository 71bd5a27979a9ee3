// Called once when a sound has ended, or immediately if there was nothing to play. a_object is the object that played
// the sound, or null. a_group is the name of the sound group.
#pragma once

#include <functional>
#include <string>

namespace qorv {

class SceneObject;

using ClipFinishedCallback = std::function<void(SceneObject* a_object, const std::string& a_group)>;

}  // namespace qorv
