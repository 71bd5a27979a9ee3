#include "client/world/InWorld_POIName.h"

#include "client/NotBuilt.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"

namespace qorv {

QORV_DESCRIBE(InWorld_POIName) {
  type.Add("m_POINameText", &Self::m_POINameText);
  type.Add("m_UnlockLevelText", &Self::m_UnlockLevelText);
  type.Add("m_LeftStarFull", &Self::m_LeftStarFull);
  type.Add("m_MiddleStarFull", &Self::m_MiddleStarFull);
  type.Add("m_RightStarFull", &Self::m_RightStarFull);
  type.Add("m_MeteorCanvas", &Self::m_MeteorCanvas);
  type.Add("m_MeteorLvlText", &Self::m_MeteorLvlText);
  type.Add("m_lockImg", &Self::m_lockImg);
  type.Add("m_lockButton", &Self::m_lockButton);
  type.Add("m_safeImg", &Self::m_safeImg);
  type.Add("m_mapOffsetPosition", &Self::m_mapOffsetPosition);
  type.Add("m_StarContainer", &Self::m_StarContainer);
  type.Add("m_StarContainerCanvas", &Self::m_StarContainerCanvas);
  type.Add("m_notificationIconGO", &Self::m_notificationIconGO);
  type.Add("m_rectTransform", &Self::m_rectTransform);
  type.Add("m_lockTextObject", &Self::m_lockTextObject);
  type.Add("m_lockText", &Self::m_lockText);
}

QORV_DESCRIBE(InWorld_POILevelRequirement) {
  type.Add("m_level", &Self::m_level);
  type.Add("m_rectTransform", &Self::m_rectTransform);
  type.Add("m_levelPlateIcon", &Self::m_levelPlateIcon);
  type.Add("m_Canvas", &Self::m_Canvas);
}

InWorld_POIName::InWorld_POIName() = default;
InWorld_POIName::~InWorld_POIName() = default;

void InWorld_POIName::Init(Ref<POINode> /*a_node*/) {
  NotBuilt("InWorld_POIName::Init");
}
POINode* InWorld_POIName::Data() const {
  NotBuilt("InWorld_POIName::Data");
}
void InWorld_POIName::SetName(const std::string& /*a_name*/) {
  NotBuilt("InWorld_POIName::SetName");
}
void InWorld_POIName::SetStars(int32_t /*a_stars*/) {
  NotBuilt("InWorld_POIName::SetStars");
}
void InWorld_POIName::SetPOIID(int32_t /*a_poiID*/) {
  NotBuilt("InWorld_POIName::SetPOIID");
}
void InWorld_POIName::SetNotif(int32_t /*a_poiID*/, int32_t /*a_regionID*/) {
  NotBuilt("InWorld_POIName::SetNotif");
}
void InWorld_POIName::SetDisplay(const std::string& /*a_name*/, int32_t /*a_stars*/, int32_t /*a_poiID*/,
                                 int32_t /*a_regionID*/, int32_t /*a_unlockLevel*/) {
  NotBuilt("InWorld_POIName::SetDisplay");
}
void InWorld_POIName::SetMeteorReward(int32_t /*a_level*/, int32_t /*a_tier*/, const std::string& /*a_name*/,
                                      int32_t /*a_poiID*/, int32_t /*a_stars*/, int32_t /*a_regionID*/) {
  NotBuilt("InWorld_POIName::SetMeteorReward");
}
void InWorld_POIName::SetSafe(Ref<SafeTemplate> /*a_safe*/) {
  NotBuilt("InWorld_POIName::SetSafe");
}
void InWorld_POIName::ShowLock(bool /*a_show*/) {
  NotBuilt("InWorld_POIName::ShowLock");
}
void InWorld_POIName::SetLockedPopupText(Ref<LocalizationText> /*a_text*/) {
  NotBuilt("InWorld_POIName::SetLockedPopupText");
}
void InWorld_POIName::SetLockedTimeText(TimeSpan /*a_timeSpan*/) {
  NotBuilt("InWorld_POIName::SetLockedTimeText");
}
void InWorld_POIName::SetOrderNormal() {
  NotBuilt("InWorld_POIName::SetOrderNormal");
}
void InWorld_POIName::SetOrderOver() {
  NotBuilt("InWorld_POIName::SetOrderOver");
}
void InWorld_POIName::SetMapOffsetPosition(const Vector3& /*a_offset*/) {
  NotBuilt("InWorld_POIName::SetMapOffsetPosition");
}
void InWorld_POIName::OnSafeImageClicked() {
  NotBuilt("InWorld_POIName::OnSafeImageClicked");
}
void InWorld_POIName::CloseSafeDetails() {
  NotBuilt("InWorld_POIName::CloseSafeDetails");
}
void InWorld_POIName::DestroySafeDetails() {
  NotBuilt("InWorld_POIName::DestroySafeDetails");
}
void InWorld_POIName::OnClickedLock() {
  NotBuilt("InWorld_POIName::OnClickedLock");
}
Routine InWorld_POIName::TriggerLevelUnlockAnimation() {
  NotBuilt("InWorld_POIName::TriggerLevelUnlockAnimation");
}
void InWorld_POIName::OnEnabled() {
  NotBuilt("InWorld_POIName::OnEnabled");
}
void InWorld_POIName::OnLateFrame() {
  NotBuilt("InWorld_POIName::OnLateFrame");
}

InWorld_POILevelRequirement::InWorld_POILevelRequirement() = default;
InWorld_POILevelRequirement::~InWorld_POILevelRequirement() = default;

void InWorld_POILevelRequirement::SetLevel(int32_t /*a_level*/) {
  NotBuilt("InWorld_POILevelRequirement::SetLevel");
}
void InWorld_POILevelRequirement::OnClick() {
  NotBuilt("InWorld_POILevelRequirement::OnClick");
}
void InWorld_POILevelRequirement::OnLateFrame() {
  NotBuilt("InWorld_POILevelRequirement::OnLateFrame");
}

}  // namespace qorv
