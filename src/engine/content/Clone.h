// Copies trees of scene objects with their components and described fields. References to objects inside the tree point
// into the copy afterwards, including those in lists, maps, records and bound calls. Other references are kept. Records
// are copied, assets are shared. SceneObject::Clone also adds the copy to the scene.
#pragma once

#include "engine/scene/SceneObject.h"

namespace qorv {

// The source may be a template or a live object. The copy is a template with the same name.
Ref<SceneObject> CopyTree(const SceneObject& a_source);

}  // namespace qorv
