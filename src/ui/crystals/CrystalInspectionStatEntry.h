// One thing that a crystal changes, as a row: icon, name, value, the value of the next level, or the lock of one that a
// higher level brings. With a unit it can show what that unit reaches with all its crystals. The inspection of crystals
// and the rewards of meteors show them.
#pragma once

#include <functional>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class CitizenData;
class CrystalInstance;
class CrystalPropertyModifier;
class LocalizationText;
class Picture;
class Visual;
struct CrystalStatTotal;

class CrystalInspectionStatEntry final : public Component {
  QORV_TYPE(CrystalInspectionStatEntry, Component)
 public:
  CrystalInspectionStatEntry();
  ~CrystalInspectionStatEntry() override;

  // Each none where there is nothing to show, or no such template.
  static CrystalInspectionStatEntry* CreatePrimaryEntry(int32_t a_tid, SceneObject* a_parent,
                                                        CrystalInstance* a_crystal, CitizenData* a_citizen,
                                                        bool a_showTotal);
  static CrystalInspectionStatEntry* CreatePrimaryEntry(int32_t a_tid, SceneObject* a_parent,
                                                        CrystalPropertyModifier* a_modifier, CitizenData* a_citizen,
                                                        bool a_showTotal);
  static CrystalInspectionStatEntry* CreateSecondaryEntry(int32_t a_tid, SceneObject* a_parent,
                                                          CrystalInstance* a_crystal, CitizenData* a_citizen,
                                                          int32_t a_index, bool a_wasLocked, bool a_showTotal);

  // a_statIndex: of a secondary one; -1: the primary one.
  void Initialize(const CrystalPropertyModifier& a_current, const CrystalPropertyModifier* a_next,
                  CitizenData* a_citizen, CrystalInstance* a_crystal, bool a_wasLocked, int32_t a_statIndex,
                  bool a_showTotal);
  // Without a text of its own the value stands with a plus sign.
  void SetCurrentValue(LocalizationText* a_overrideText, FixedValue a_current, FixedValue a_upgrade, bool a_isFloat,
                       bool a_isPercent);
  void SetCurrentValueText(FixedValue a_value);
  void SetUpgradeValueText(FixedValue a_value);
  FixedValue GainOfNextLevel() const;
  void SetDifferenceValue(FixedValue a_difference);
  void SetStatType(Enums::StatBlockType a_type);
  void SetIcon(int32_t a_tid);
  void SetLocalizedLabel(LocalizationText* a_text);
  void ShowLocked(Enums::RARITY a_rarity, int32_t a_level);
  // As it is shown; says beside it how.
  FixedValue GetModValue(const CrystalPropertyModifier& a_modifier);

  void AnimateUpgrade();
  void AnimatePreUnlock();
  void AnimateUnlockFailed();
  void AnimateUnlock();
  void SetShowingUpgrade(bool a_showing);
  void PulsePrimaryStatIcon();
  // What the last level has brought flies into another object.
  void MoveUpgradeValueToPosition(FixedValue a_gain, SceneObject* a_tempParent, float a_duration,
                                  std::function<void()> a_finish);
  void EndMove();

  // Called by the row's clips.
  void Animator_UpdateCurrentValue();

  void OnDestroyed() override;

  // Locked, also at the next level.
  bool NextLevelUnlocks = false;

 private:
  static CrystalInspectionStatEntry* Make(int32_t a_tid, SceneObject* a_parent);
  void ShowValue(const CrystalPropertyModifier& a_current, const CrystalPropertyModifier* a_next);
  void ShowTotal(const CrystalStatTotal& a_total, const CrystalPropertyModifier& a_current);
  void WriteValue(const Ref<Visual>& a_text, FixedValue a_value) const;
  Routine CountUpCR(FixedValue a_start, FixedValue a_final, float a_duration);
  Routine MoveValueCR(Ref<SceneObject> a_tempParent, float a_duration, std::function<void()> a_finish);
  void BringValueHome();

  // Set in the tree.
  Ref<SceneObject> m_lockedAnchor;
  Ref<SceneObject> m_unlockedAnchor;
  Ref<Visual> m_normalValueText;
  Ref<Visual> m_moddedValueText;
  Ref<Visual> m_unusableValueText;
  Ref<Visual> m_upgradeValueText;
  Ref<Visual> m_differenceText;
  Ref<Picture> m_lockedLevelPlateBG;
  Ref<Visual> m_lockedLevelText;
  Ref<Picture> m_icon;
  Ref<Visual> m_labelText;
  Ref<Animator> m_animator;

  bool m_hasUpgrade = false;
  bool m_isUnuseable = false;
  bool m_isModded = false;
  FixedValue m_currentFixedValue;
  bool m_statIsFloat = false;
  bool m_statIsPercent = false;
  FixedValue m_upgradeFixedValue;
  RoutineHandle m_moveRoutine;
  Ref<SceneObject> m_valueHome;  // of the difference, while it moves
};

}  // namespace qorv
