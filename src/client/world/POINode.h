// A place on a region's map where a point of interest stands: marker, name, stars, lock and reward. A tap scouts it.
#pragma once

#include <functional>

#include "client/world/WorldMapPOI.h"

namespace qorv {

class InWorld_POILevelRequirement;
class InWorld_POIName;
class MapMarker;
class MapPOIData;
class SafeTemplate;
class SpecificSoundGroup;

class POINode final : public WorldMapPOI {
  QORV_TYPE(POINode, WorldMapPOI)
 public:
  static constexpr const char* c_selectTintCurve = "MarkerTap";
  static LogSubSystem& SubSys;
  static inline std::function<void()> POIEnteredAction;  // one who wants to know that the player enters a point

  POINode();
  ~POINode() override;

  int32_t NodeID() const { return m_nodeID; }
  MapPOIData* POIData() const;  // none: nothing is here
  MapMarker* Marker() const;
  bool Active = true;  // off: taps are ignored

  void SetupNode(Ref<MapPOIData> a_poi);
  void SetRewardToDisplay(Ref<SafeTemplate> a_safe);
  void ChangeNodeState();
  void SetMarker();
  void InstantiateMarker();
  void SetRadSign(bool a_show);
  void DisplayPlayerStars(int32_t a_stars);
  void DisplayPOIName(int32_t a_stars, const std::string& a_name, int32_t a_poiID);
  void CreatePOINameObject();
  void DestroyPOIName();
  InWorld_POIName* POIName() const;
  void ShowPOIReward();
  void RemovePOIReward();
  void ShowSafeReward();
  void RemoveSafeReward();
  void ShowPOILock();
  void RemovePOILock();
  void DisplayLevelRequirement(int32_t a_level);

  void OnClickedLocation(bool a_show, bool a_isPvE, bool a_touchDown);  // from the input manager
  void OnClickedLocation(bool a_show, bool a_isPvE) override;
  void ScoutButtonClicked();
  void EnterPOI();
  void GoToArtifactArsenal();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void DestroyMarker();
  void TellMarker();
  void ShowMeteor();
  void ShowOpenPoint();
  void ShowLockedPoint();
  void ShowClosedSide();  // off the main line
  void ClearPOIName();
  void ShowLevelRequirement(bool a_show);
  template <class Show>
  void OnNamePlate(const Show& a_show);

  // Set in the content.
  int32_t m_nodeID = 0;
  Ref<SceneObject> m_radSignNode;
  Ref<SceneObject> m_siteNode;  // what stands here while no marker does
  Ref<SpecificSoundGroup> m_touchDownSound;
  Ref<SpecificSoundGroup> m_tappedSound;

  Ref<MapPOIData> m_data;
  Ref<MapMarker> m_marker;
  Ref<SafeTemplate> m_rewardToDisplay;
  Ref<InWorld_POIName> m_poiNameScript;
  Ref<InWorld_POILevelRequirement> m_levelRequirementView;
  bool m_wasShowingPOIName = true;
  bool m_isNameClear = false;
  bool m_isLevelTooLow = false;  // and the player is told
  Ref<LocalizationText> m_townLevelTooLow;
  Ref<LocalizationText> m_inaccessibleText;
};

}  // namespace qorv
