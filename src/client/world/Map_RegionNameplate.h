// The nameplate of a region on the world map. Shows the name and faction, or for a locked region a lock or the required
// level. Also shows the best safes that can still be won and a badge for new points. The nameplate of the PvP island
// shows the player's rank. WorldMap_RegionObject creates the nameplate, which follows the island on the screen.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class FadeGroup;
class ImageSwapper;
class Label;
class MapPOITemplate;
class Picture;
class RegionData;
class SafeTemplate;

class Map_RegionNameplate final : public Component {
  QORV_TYPE(Map_RegionNameplate, Component)
 public:
  struct POIReward {
    Ref<SafeTemplate> m_reward;
    Ref<MapPOITemplate> m_poiTemplate;
  };
  static constexpr size_t s_rewardDisplayMax = 3;

  Map_RegionNameplate();
  ~Map_RegionNameplate() override;

  void Initialize(SceneObject* a_node, RegionData* a_region);  // a_region is null for the PvP island
  void SetLocked(bool a_locked, RegionData* a_region);
  void Unlock(RegionData* a_region);
  void AddMeteor(int32_t a_poiID);
  void SetVisible(bool a_visible);
  static bool CheckForNewPOIs(const RegionData* a_region);
  const std::vector<POIReward>& DisplayedRewards() const { return m_displayedRewards; }

  // Called by buttons and animations.
  void OnClicked();
  void OnPVPIsleClicked();
  void ShakeCamera();
  void Animator_ActivatePVPIsleEffects();

  std::function<void()> del_OnClicked;

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  void Refresh(RegionData* a_region);
  void ShowLevelRequirement(bool a_show, const RegionData* a_region);
  void ShowLock(bool a_show);
  void ShowRank();
  void ShowContents(bool a_show);  // name, faction, rewards
  Routine ShowUnlockedCR(Ref<RegionData> a_region);
  void SetupRewardIcons(const RegionData& a_region);
  void DisplayRewardsList();
  void Place();

  // Set by the .tree file.
  Ref<Label> m_nameText;
  Ref<Picture> m_factionIcon;
  Ref<SceneObject> m_pvpRankParent;
  Ref<Picture> m_lockImage;
  Ref<SceneObject> m_levelRequirementGO;
  Ref<Label> m_levelRequirementText;
  Ref<Picture> m_safeImage;
  Ref<SceneObject> m_meteorIconParent;
  std::vector<Ref<SceneObject>> m_meteorGOs;
  std::vector<Ref<ImageSwapper>> m_meteorImgs;
  std::vector<Ref<Label>> m_meteorLevelTxt;
  Ref<Animator> m_animator;
  Ref<SceneObject> m_newPOINotif;
  std::vector<Ref<SceneObject>> m_effects;
  Ref<FadeGroup> m_canvasGroup;

  Ref<SceneObject> m_node;
  std::vector<POIReward> m_displayedRewards;
};

}  // namespace qorv
