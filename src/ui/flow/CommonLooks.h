// Part of QorvUICentralizer: materials and parent objects of the game scene that several screens use. Access it with
// Screens::Looks().
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class Material;
class SceneObject;

class CommonLooks {
 public:
  Material* GrayMaterial() const;         // for locked or disabled items
  Material* RecommendedMaterial() const;  // for all other items
  SceneObject* TownButtonsParentGO() const;
  SceneObject* NotificationParent() const;  // parent of the progress banners

 protected:
  // Set by the .scene file.
  Ref<Material> m_grayMaterial;
  Ref<Material> m_recommendedMaterial;
  Ref<SceneObject> m_TownButtonsParentGO;
  Ref<SceneObject> m_notificationParent;
};

}  // namespace qorv
