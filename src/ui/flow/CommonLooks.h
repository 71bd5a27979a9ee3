// What the game scene gives to all screens: materials, and places for what they put there. Screens::Looks() finds it.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class Material;
class SceneObject;

class CommonLooks {
 public:
  Material* GrayMaterial() const;         // of what is locked or cannot be used
  Material* RecommendedMaterial() const;  // of what is recommended
  SceneObject* TownButtonsParentGO() const;
  SceneObject* NotificationParent() const;  // of the progress banners

 protected:
  // Set in the content.
  Ref<Material> m_grayMaterial;
  Ref<Material> m_recommendedMaterial;
  Ref<SceneObject> m_TownButtonsParentGO;
  Ref<SceneObject> m_notificationParent;
};

}  // namespace qorv
