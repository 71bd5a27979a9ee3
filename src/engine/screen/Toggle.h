// A control that is turned on and off by tapping it, and a set of such controls of which at most one is on.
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

  // Raised when the value changes, also by code, except by SetQuietly.
  BoundEvent<bool> onChanged;

  bool On() const { return m_on; }
  void SetOn(bool a_on) { Change(a_on, true); }
  // Does not raise onChanged.
  void SetQuietly(bool a_on) { Change(a_on, false); }

  ToggleSet* Group() const { return m_set.Get(); }
  void SetGroup(Ref<ToggleSet> a_set);
  // The visual that is shown while the toggle is on; may be null.
  Visual* Mark() const { return m_mark.Get(); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnPointerClick(PointerData& a_data) override;

 protected:
  void OnFieldWritten() override;

 private:
  friend class ToggleSet;
  void Change(bool a_on, bool a_notifies);
  void ShowMark();

  bool m_on = true;
  Ref<ToggleSet> m_set;
  Ref<Visual> m_mark;
};

class ToggleSet final : public Component {
  QORV_TYPE(ToggleSet, Component)
 public:
  ToggleSet() = default;

  // If false, exactly one toggle is always on.
  bool AllowsNone() const { return m_allowsNone; }
  void SetAllowsNone(bool a_allows) { m_allowsNone = a_allows; }

  // Returns the first toggle that is on, in the order of enabling, or null.
  Toggle* FirstOn() const;

  void OnStarted() override;

 private:
  friend class Toggle;
  void Add(Toggle& a_toggle);
  void Remove(Toggle& a_toggle);
  bool HasOtherOn(const Toggle& a_toggle) const;
  void SwitchOffOthers(Toggle& a_toggle, bool a_notifies);

  bool m_allowsNone = false;
  std::vector<Toggle*> m_toggles;     // enabled and shown toggles
  std::vector<Ref<Toggle>> m_hidden;  // toggles that were on when they were hidden, for example on another tab
};

}  // namespace qorv
