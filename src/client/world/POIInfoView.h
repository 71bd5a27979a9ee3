// The panel of the scouted point. Shows the remaining rewards and a button that starts scouting. The combat HUD
// contains the panel, and ScoutingPhase sets the point.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/view/Color32.h"

namespace qorv {

class Animator;
class Label;
class MainUICanvas;
class MapAvailableRewardUI;
class MapPOIData;
class POINode;
class Picture;
class ScreenRect;

class POIInfoView final : public Component {
  QORV_TYPE(POIInfoView, Component)
 public:
  enum class DirectionalState : int32_t { LEFT, RIGHT };  // side on which the panel opens

  POIInfoView();
  ~POIInfoView() override;

  // The scouted point; null after its map was destroyed.
  static qorv::POINode* POINode();
  static void SetPOINode(Ref<qorv::POINode> a_node);

  bool IsCompleted() const;
  int32_t HighestStars() const;
  bool CanGiveCrystal() const;

  void SetupView();
  void ScoutButtonClicked();
  void CloseUI();
  void OnInfoButtonClicked();
  void DisplayName(const std::string& a_name);
  void SetRecommendedLevel(int32_t a_level);
  void SetChatNode(Ref<SceneObject> a_node);  // the panel is placed next to this object
  Routine SetStyle(std::string a_trigger);

  void OnEnabled() override;
  void OnLateFrame() override;

 private:
  void ShowStyle();
  bool ShowRewards(const MapPOIData* a_point);  // returns false if there are no rewards
  void ShowCrystalSets(const MapPOIData& a_point);
  void PlaceBeside(const MainUICanvas& a_canvas);
  void OpenTo(DirectionalState a_state, const char* a_trigger, Vector2 a_shift);

  // Set by the .tree file.
  bool m_performAutoScout = true;
  Ref<Animator> m_styleAnimator;
  Ref<Animator> m_stateAnimator;
  Ref<ScreenRect> m_MainContentVertRect;
  Ref<Label> m_TownName;
  Ref<Label> m_RecommendedLevelText;
  Ref<Picture> m_RecommendedLevelBG;
  Ref<SceneObject> m_RequirementsGO;
  Ref<SceneObject> m_AvailableSetsGO;
  Ref<SceneObject> m_infoButtonGO;
  std::vector<Ref<Picture>> m_SetImages;
  Ref<Picture> m_mainBGImage;
  std::vector<Ref<Picture>> m_nubImages;
  Color32 m_backgroundNormalColor;
  Color32 m_backgroundRadiatedColor;
  Color32 m_nubNormalColor;
  Color32 m_nubRadiatedColor;
  std::vector<Ref<MapAvailableRewardUI>> m_mapAvailableRewardUIs;  // for 1, 2 and 3 stars
  Ref<SceneObject> m_availableRewardsHeaderGO;
  Ref<SceneObject> m_allCompletedGO;
  Ref<SceneObject> m_rewardsPanelGO;
  int32_t m_radiationInfoTID = 0;

  bool m_autoScout = false;
  bool m_isMeteor = false;
  DirectionalState m_state = DirectionalState::RIGHT;
  Vector2 m_posDelta{30, -20};
  Vector2 m_mainContentVec;
  Ref<SceneObject> m_chatNodeTransform;
};

}  // namespace qorv
