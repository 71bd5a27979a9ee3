// Displays the unit that wears the inspected crystal during an upgrade: name, portrait, the rating of its crystals, and
// its values including them.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class CellLayout;
class CitizenData;
class CrystalInspectionStatEntry;
class CrystalInstance;
class Picture;
class Visual;

class CrystalInspectionUnitPanel final : public Component {
  QORV_TYPE(CrystalInspectionUnitPanel, Component)
 public:
  CrystalInspectionUnitPanel();
  ~CrystalInspectionUnitPanel() override;

  void Init(CitizenData* a_citizen, CrystalInstance* a_crystal);
  void AnimateUpgrade(bool a_success);
  void UpdateStats();
  void Close();
  CrystalInspectionStatEntry* PrimaryStatBlock() const;  // first row; may be null

  // Called by the animation clip.
  void Animator_OnFinishClose();

  void OnDestroyed() override;

 private:
  void CreateStatEntries();
  void DestroyStatEntries();
  void SetEfficiencyBarValue(float a_value);
  Routine AnimateUpgradeCR(bool a_success);
  Routine AnimateEfficiencyCR();

  // Set by the .tree file.
  Ref<Visual> m_3dPortrait;
  Ref<Animator> m_animator;
  Ref<Picture> m_efficiencyFillImage;
  Ref<Visual> m_unitName;
  int32_t m_crystalStatEntryTID = 0;
  Ref<CellLayout> m_statEntryParent;
  std::vector<Ref<Picture>> m_placeholderStatImages;
  float m_animateEfficiencyTime = 0.5f;

  std::vector<Ref<CrystalInspectionStatEntry>> m_statEntries;
  Ref<CrystalInstance> m_crystalInstance;
  Ref<CitizenData> m_citizenData;
  float m_previousEfficiency = 0;
  bool m_unitLoaded = false;
  RoutineHandle m_efficiencyCR;
};

}  // namespace qorv
