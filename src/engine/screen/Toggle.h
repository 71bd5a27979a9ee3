// A switch that a tap turns over, and the set that keeps at most one of several on.
#pragma once

#include <vector>

#include "engine/content/BoundEvent.h"
#include "engine/screen/Control.h"
#include "engine/screen/Visual.h"

namespace qorv {

class ToggleSet;

class Toggle : public Control, public PointerClickHandler {
  QORV_TYPE(Toggle, Control)
 public:
  Toggle() = default;

  // Raised when the value changes, whoever changed it.
  BoundEvent<bool> onChanged;

  bool On() const { return m_on; }
  void SetOn(bool a_on) { Change(a_on, true); }
  // Without telling anybody.
  void SetQuietly(bool a_on) { Change(a_on, false); }

  ToggleSet* Group() const { return m_set.Get(); }
  void SetGroup(Ref<ToggleSet> a_set);
  // Shown while it is on.
  Visual* Mark() const { return m_mark.Get(); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnPointerClick(PointerData& a_data) override;

 protected:
  void OnFieldWritten() override;

 private:
  friend class ToggleSet;
  void Change(bool a_on, bool a_tells);
  void ShowMark();

  bool m_on = true;
  Ref<ToggleSet> m_set;
  Ref<Visual> m_mark;
};

class ToggleSet final : public Component {
  QORV_TYPE(ToggleSet, Component)
 public:
  ToggleSet() = default;

  // Off: exactly one is on.
  bool AllowsNone() const { return m_allowsNone; }
  void SetAllowsNone(bool a_allows) { m_allowsNone = a_allows; }

  // The first in the order of their enabling; none when all are off.
  Toggle* FirstOn() const;

  void OnStarted() override;

 private:
  friend class Toggle;
  void Join(Toggle& a_toggle);
  void Leave(Toggle& a_toggle);
  bool HasOtherOn(const Toggle& a_toggle) const;
  void SwitchOffOthers(Toggle& a_toggle, bool a_tells);

  bool m_allowsNone = false;
  std::vector<Toggle*> m_toggles;     // enabled ones on shown objects
  std::vector<Ref<Toggle>> m_hidden;  // that were on when they were hidden, on another page maybe
};

}  // namespace qorv
