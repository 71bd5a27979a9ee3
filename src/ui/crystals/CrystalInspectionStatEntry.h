// A row with one modifier of a crystal: icon, name, value, and either the value at the next level or the level that
// unlocks it. It can also display the total that a unit reaches with all its crystals. Used by CrystalInspectionUI and
// for the rewards of meteors.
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

  // Each returns null if there is nothing to display or a_tid is unknown.
  static CrystalInspectionStatEntry* CreatePrimaryEntry(int32_t a_tid, SceneObject* a_parent,
                                                        CrystalInstance* a_crystal, CitizenData* a_citizen,
                                                        bool a_showTotal);
  static CrystalInspectionStatEntry* CreatePrimaryEntry(int32_t a_tid, SceneObject* a_parent,
                                                        CrystalPropertyModifier* a_modifier, CitizenData* a_citizen,
                                                        bool a_showTotal);
  static CrystalInspectionStatEntry* CreateSecondaryEntry(int32_t a_tid, SceneObject* a_parent,
                                                          CrystalInstance* a_crystal, CitizenData* a_citizen,
                                                          int32_t a_index, bool a_wasLocked, bool a_showTotal);

  // a_statIndex is the index of a secondary modifier, or -1 for the primary one.
  void Initialize(const CrystalPropertyModifier& a_current, const CrystalPropertyModifier* a_next,
                  CitizenData* a_citizen, CrystalInstance* a_crystal, bool a_wasLocked, int32_t a_statIndex,
                  bool a_showTotal);
  // If a_overrideText is null, the value is displayed with a plus sign.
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
  // Returns the value for display. Also sets m_statIsFloat and m_statIsPercent.
  FixedValue GetModValue(const CrystalPropertyModifier& a_modifier);

  void AnimateUpgrade();
  void AnimatePreUnlock();
  void AnimateUnlockFailed();
  void AnimateUnlock();
  void SetShowingUpgrade(bool a_showing);
  void PulsePrimaryStatIcon();
  // Moves the text of a_gain to the position of a_tempParent, then calls a_finish. EndMove() stops this without a call.
  void MoveUpgradeValueToPosition(FixedValue a_gain, SceneObject* a_tempParent, float a_duration,
                                  std::function<void()> a_finish);
  void EndMove();

  // Called by the animation clips.
  void Animator_UpdateCurrentValue();

  void OnDestroyed() override;

  // True if the modifier remains locked at the next level.
  bool NextLevelUnlocks = false;

 private:
  static CrystalInspectionStatEntry* Make(int32_t a_tid, SceneObject* a_parent);
  void ShowValue(const CrystalPropertyModifier& a_current, const CrystalPropertyModifier* a_next);
  void ShowTotal(const CrystalStatTotal& a_total, const CrystalPropertyModifier& a_current);
  void WriteValue(const Ref<Visual>& a_text, FixedValue a_value) const;
  Routine CountUpCR(FixedValue a_start, FixedValue a_final, float a_duration);
  Routine MoveValueCR(Ref<SceneObject> a_tempParent, float a_duration, std::function<void()> a_finish);
  void RestoreValueParent();

  // Set by the .tree file.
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
  Ref<SceneObject> m_valueHome;  // parent of m_differenceText before it moves
};

}  // namespace qorv
