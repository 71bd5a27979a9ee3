// A cell in the grid of CrystalInventoryPanel. The player taps it to inspect the crystal or to mark it for sale, or
// drags it onto a unit.
#pragma once

#include "ui/crystals/CrystalEntry.h"

namespace qorv {

class Animator;
class CrystalDragger;
class CrystalInventoryPanel;

class CrystalInventoryEntry final : public CrystalEntry {
  QORV_TYPE(CrystalInventoryEntry, CrystalEntry)
 public:
  CrystalInventoryEntry();
  ~CrystalInventoryEntry() override;

  void RefreshView(CrystalInstance* a_data, bool a_selectedForSell, CrystalInventoryPanel* a_parent);
  void Clear() override;
  bool IsSellMode() const override;
  void SelectSlot(const CrystalInstance* a_currentlySelected);
  void SelectSlotForSell(bool a_sell);
  void HighlightSlot();
  void PlayRevealAnim();
  void PlayRecycleAnim(bool a_triggerCurrencyShower, std::function<void()> a_completeCallback);
  const Ref<CrystalDragger>& Dragger() const { return m_crystalDragger; }
  const Ref<SceneObject>& ContainerTransform() const { return m_containerTransform; }
  const Ref<Animator>& GetAnimator() const { return m_animator; }

  // Called by name from .tree and .graph files.
  void OnCrystalSelected();
  void Animator_TriggerRecycleCurrencyShower();
  void Animator_OnRecycleAnimationComplete();

 private:
  // Set by the .tree file.
  Ref<SceneObject> m_highlightObject;
  Ref<SceneObject> m_checkmarkObject;
  Ref<SceneObject> m_darkenObject;
  Ref<CrystalDragger> m_crystalDragger;
  Ref<SceneObject> m_containerTransform;
  Ref<Animator> m_animator;

  CrystalInventoryPanel* m_parent = nullptr;
  std::function<void()> m_animationCallback;
  bool m_showCurrencyShowerOnRecycle = true;
};

}  // namespace qorv
