// An island on the world map, with its nameplate and lock. InputManager calls PlayRegionTap when the island is touched,
// and OnRegionClicked when the finger is released on the same island.
#pragma once

#include <cstdint>
#include <set>
#include <string_view>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class LocalizationText;
class LogSubSystem;
class Map_RegionNameplate;
class RegionData;
class SpecificSoundGroup;
class TintCurveBehaviour;

class WorldMap_RegionObject : public Component {
  QORV_TYPE(WorldMap_RegionObject, Component)
 public:
  static constexpr int32_t PVPREGION_PANEL_TID = 1663918934;  // template id of the nameplate for the PvP island
  static LogSubSystem& SubSys;
  static inline bool UnlockHighlightDisabled = false;  // set by tutorials

  WorldMap_RegionObject();
  ~WorldMap_RegionObject() override;

  int32_t RegionID() const { return m_regionID; }  // 0: PvP island; negative: the island has no function
  int32_t NameplateTID() const;
  RegionData* GetMapRegion() const;  // if the island has several regions, the unlocked one, or else the first
  void UpdateRegion();
  void InstantiateNameplate(RegionData* a_region);
  void SetRegionLocked(bool a_locked);
  void HighlightRegion();
  void PlayRegionUnlock(RegionData* a_region);
  void PlayRegionTap();
  virtual void OnRegionClicked();
  void SetNameplateActive(bool a_active);
  SceneObject* RegionNode() const { return m_regionNode.Get(); }  // the nameplate is shown at its position; may be null
  SceneObject* GetImpactNode();
  bool HasMoreImpactNodes() const { return m_usedImpactNodes.size() < m_impactNodes.size(); }
  void ClearUsedImpactNodes() { m_usedImpactNodes.clear(); }
  void UpdateNameplateWithMeteor(int32_t a_poiID);
  Map_RegionNameplate* NameplateScript() const;
  SpecificSoundGroup* TouchDownSound() const;
  SpecificSoundGroup* ClickSound() const;

  bool NameplateInitialized = false;
  bool NameplateAlwaysOn = false;  // keep the nameplate active while the island is hidden

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 protected:
  friend class WorldMap_RegionOverride;

  // Set by the .tree file.
  int32_t m_regionID = 0;
  Ref<SceneObject> m_regionNode;  // the nameplate is shown at its position; null: the island has no nameplate
  std::vector<Ref<SceneObject>> m_impactNodes;
  Ref<SpecificSoundGroup> m_touchDownSound;
  Ref<SpecificSoundGroup> m_clickSound;
  Ref<TintCurveBehaviour> m_tintCurve;

  Ref<LocalizationText> m_requiresPreviousRevionCompleteLT;
  Ref<Map_RegionNameplate> m_nameplateScript;
  Ref<RegionData> m_selected;
  std::set<int32_t> m_usedImpactNodes;
  bool m_locked = false;
  bool m_highlighted = false;

 private:
  Routine InstantiateNameplateCR(Ref<RegionData> a_region);
  Routine UnlockCR();
  void ShowAsLocked(RegionData* a_region);

  RoutineHandle m_update;  // updates the nameplate
};

// Replaces an island during a step of a tutorial and handles its taps.
class WorldMap_RegionOverride final : public WorldMap_RegionObject {
  QORV_TYPE(WorldMap_RegionOverride, WorldMap_RegionObject)
 public:
  WorldMap_RegionOverride();
  ~WorldMap_RegionOverride() override;

  void OverrideRegionObject(Ref<WorldMap_RegionObject> a_object,
                            Ref<LocalizationText> a_text);  // message for taps; null: taps do nothing
  void OnRegionClicked() override;
  void Revert();
  void OnDisabled() override;

 private:
  Ref<LocalizationText> m_floatyText;
  Ref<WorldMap_RegionObject> m_overridedRegion;
};

}  // namespace qorv
