// The label above a point of interest on the map. Shows its name, stars, remaining rewards and lock. After a battle,
// the rewards fly from the label to the HUD.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/collections/WeakRef.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class Button;
class Canvas;
class ImageSwapper;
class Label;
class LocalizationText;
class LocalizedText;
class POINode;
class Picture;
class SafeDetailsPopupUI;
class SafeTemplate;
class ScreenRect;

class InWorld_POIName final : public Component {
  QORV_TYPE(InWorld_POIName, Component)
 public:
  // Rewards of the last battle and the point where it took place. Set when the rewards are revealed; used by the label
  // of that point.
  static inline int32_t m_idOfPoiWResourcesToGain = -1;  // template id; -1: none
  static inline int32_t m_amountOfPoiGold = -1;          // -1: none
  static inline int32_t m_amountOfPoiBasicTokens = 0;
  static inline int32_t m_amountOfPoiRareTokens = 0;
  static inline int32_t m_amountOfPoiEpicTokens = 0;
  static inline int32_t m_amountOfPoiLegendaryTokens = 0;

  static void ResetWinnings();  // called when the account changes
  // Lets the rewards fly from the center of the screen. Used for meteors, which have no label anymore after the battle.
  static void StreamFromMiddle();

  InWorld_POIName();
  ~InWorld_POIName() override;

  void Init(Ref<POINode> a_node);
  POINode* Data() const;
  void Clear();  // restores the initial state
  void SetPOIName(const std::string& a_name);
  void SetStars(int32_t a_stars);  // -1 hides the stars
  void SetPOIID(int32_t a_poiID);
  void SetNotif(int32_t a_poiID, int32_t a_regionID);
  void SetDisplay(const std::string& a_name, int32_t a_stars, int32_t a_poiID, int32_t a_regionID,
                  int32_t a_unlockLevel);
  void SetMeteorReward(int32_t a_level, int32_t a_tier, const std::string& a_name, int32_t a_poiID, int32_t a_stars,
                       int32_t a_regionID);
  void SetSafe(Ref<SafeTemplate> a_safe);
  void ShowLock(bool a_show);
  void SetLockedPopupText(Ref<LocalizationText> a_text);
  void SetLockedTimeText(TimeSpan a_timeSpan);
  void SetOrderNormal();
  void SetOrderOver();  // above the panel of an event
  void SetMapOffsetPosition() { SetMapOffsetPosition(m_mapOffsetPosition); }
  void SetMapOffsetPosition(const Vector3& a_offset);
  void OnSafeImageClicked();
  void CloseSafeDetails();
  void DestroySafeDetails();
  void OnClickedLock();
  Routine TriggerLevelUnlockAnimation();

  void OnStarted() override;
  void OnEnabled() override;
  void OnLateFrame() override;

  std::optional<WeakRef<SceneObject>> m_targetTransform;  // the object below the label

 private:
  void StreamWinnings();
  static Routine StreamWinningsCR(Ref<SceneObject> a_from, bool a_isLeaving);

  // Set by the .tree file.
  Ref<Label> m_POINameText;
  Ref<Label> m_UnlockLevelText;
  Ref<Picture> m_LeftStarFull;
  Ref<Picture> m_MiddleStarFull;
  Ref<Picture> m_RightStarFull;
  Ref<Canvas> m_MeteorCanvas;
  Ref<ImageSwapper> m_MeteorImg;
  Ref<Label> m_MeteorLvlText;
  Ref<SceneObject> m_lockImg;
  Ref<Button> m_lockButton;
  Ref<Picture> m_safeImg;
  Vector3 m_mapOffsetPosition{-20, 43, 20};
  Ref<SceneObject> m_StarContainer;
  Ref<Canvas> m_StarContainerCanvas;
  Ref<SceneObject> m_notificationIconGO;
  Ref<ScreenRect> m_rectTransform;
  Ref<SceneObject> m_lockTextObject;
  Ref<LocalizedText> m_lockText;

  Ref<POINode> m_data;
  bool m_nameSet = false;
  bool m_streamResources = false;
  RoutineHandle m_stream;
  bool m_showingLock = false;
  Ref<SafeTemplate> m_safeTemplate;
  Ref<SafeDetailsPopupUI> m_safeDetails;
  Ref<LocalizationText> m_lockedPopupText;
};

// The label above a locked point that shows the required town level.
class InWorld_POILevelRequirement final : public Component {
  QORV_TYPE(InWorld_POILevelRequirement, Component)
 public:
  InWorld_POILevelRequirement();
  ~InWorld_POILevelRequirement() override;

  void SetLevel(int32_t a_level);
  void OnClick();
  void OnLateFrame() override;

  std::optional<WeakRef<SceneObject>> m_targetTransform;

 private:
  // Set by the .tree file.
  Ref<Label> m_level;
  Ref<ScreenRect> m_rectTransform;
  Ref<Picture> m_levelPlateIcon;
  Ref<Canvas> m_Canvas;
};

}  // namespace qorv
