// Copies trees of scene objects: names, places, switches, components and their described fields. References to what
// lies inside the tree point into the copy, also those in lists, maps, records and bound calls; all others stay as they
// are. Records are copied, assets are shared. See SceneObject::Clone for putting a copy into the scene.
#pragma once

#include "engine/scene/SceneObject.h"

namespace qorv {

// The source may be a template or live; the copy is a template, with the name of the source.
Ref<SceneObject> CopyTree(const SceneObject& a_source);

}  // namespace qorv
