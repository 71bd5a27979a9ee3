// A place for a point of interest on the map of a region. Shows the marker, name, stars, lock and reward of the point.
// A tap starts scouting it.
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
  static inline std::function<void()> POIEnteredAction;  // called when the player enters a point; may be empty

  POINode();
  ~POINode() override;

  int32_t NodeID() const { return m_nodeID; }
  MapPOIData* POIData() const;  // null if there is no point at this node
  MapMarker* Marker() const;
  bool Active = true;  // if false, taps are ignored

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

  void OnClickedLocation(bool a_show, bool a_isPvE, bool a_touchDown);  // called by InputManager
  void OnClickedLocation(bool a_show, bool a_isPvE) override;
  void ScoutButtonClicked();
  void EnterPOI();
  void GoToArtifactArsenal();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void DestroyMarker();
  void UpdateMarker();
  void ShowMeteor();
  void ShowOpenPoint();
  void ShowLockedPoint();
  void ShowClosedSide();  // for points that are not part of the main story
  void ClearPOIName();
  void ShowLevelRequirement(bool a_show);
  template <class Show>
  void OnNamePlate(const Show& a_show);

  // Set by the .tree file.
  int32_t m_nodeID = 0;
  Ref<SceneObject> m_radSignNode;
  Ref<SceneObject> m_siteNode;  // shown while there is no marker
  Ref<SpecificSoundGroup> m_touchDownSound;
  Ref<SpecificSoundGroup> m_tappedSound;

  Ref<MapPOIData> m_data;
  Ref<MapMarker> m_marker;
  Ref<SafeTemplate> m_rewardToDisplay;
  Ref<InWorld_POIName> m_poiNameScript;
  Ref<InWorld_POILevelRequirement> m_levelRequirementView;
  bool m_wasShowingPOIName = true;
  bool m_isNameClear = false;
  bool m_isLevelTooLow = false;  // the required town level is shown
  Ref<LocalizationText> m_townLevelTooLow;
  Ref<LocalizationText> m_inaccessibleText;
};

}  // namespace qorv
