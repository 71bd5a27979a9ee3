// Name, level, star and health of the selected building, and icons over buildings.
#pragma once

#include <string>

#include "client/camera/CameraUpdateManager.h"
#include "foundation/events/Event.h"

namespace qorv {

class BuildingRenderBehavior;
class Label;
class LevelUpPlateUI;
class LocalizedText;
class Picture;
class Sprite;

class InWorld_BuildingNameplate final : public Component {
  QORV_TYPE(InWorld_BuildingNameplate, Component)
 public:
  Ref<SceneObject> followTransform;  // must be set; the plate is destroyed as soon as it is null

  void SetInfo(const BuildingRenderBehavior& a_building);
  void SetDisplayScore(const std::string& a_text);  // replaces the name

  void OnLateFrame() override;

 private:
  Ref<Label> m_NameTextField;
  Ref<LevelUpPlateUI> m_LevelPlate;
  Ref<SceneObject> m_star;
  Ref<LocalizedText> m_bldgDescriptionText;
  Ref<LocalizedText> m_healthTextField;
};

// An icon in the 3D world that can be tapped.
class InWorld_BuildingNotification final : public CameraUpdateBehaviour {
  QORV_TYPE(InWorld_BuildingNotification, CameraUpdateBehaviour)
 public:
  Event<> del_OnClicked;

  void SetNotificationIcon(const Ref<Sprite>& a_icon);
  void OnClicked() { del_OnClicked.Raise(); }

 private:
  Ref<Picture> m_notificationIcon;
};

class UI_BuildingNotification final : public Component {
  QORV_TYPE(UI_BuildingNotification, Component)
 public:
  void SetNotificationIcon(const Ref<Sprite>& a_icon);

 private:
  Ref<Picture> m_notificationIcon;  // null: the Picture of the same object
};

}  // namespace qorv
