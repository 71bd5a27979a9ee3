#include "ui/flow/CommonLooks.h"

#include "engine/scene/SceneObject.h"
#include "engine/view/Material.h"

namespace qorv {

Material* CommonLooks::GrayMaterial() const {
  return m_grayMaterial.Get();
}

Material* CommonLooks::RecommendedMaterial() const {
  return m_recommendedMaterial.Get();
}
SceneObject* CommonLooks::TownButtonsParentGO() const {
  return m_TownButtonsParentGO.Get();
}
SceneObject* CommonLooks::NotificationParent() const {
  return m_notificationParent.Get();
}

}  // namespace qorv
