#include "engine/screen/Toggle.h"

#include <algorithm>

#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Toggle) {
  type.Namespace("Engine");
  QORV_METHODS(SetOn);
  type.Add("on", &Self::m_on).Then<&ScreenPart::FieldWasWritten>();
  type.Add("set", &Self::m_set);
  type.Add("mark", &Self::m_mark).Then<&ScreenPart::FieldWasWritten>();
  QORV_FIELDS(onChanged);
}

QORV_DESCRIBE(ToggleSet) {
  type.Namespace("Engine");
  type.Add("allowsNone", &Self::m_allowsNone);
}

void Toggle::Change(bool a_on, bool a_notifies) {
  if (m_on == a_on) return;
  ToggleSet* set = Running() ? m_set.Get() : nullptr;
  if (!a_on && set && !set->AllowsNone() && !set->HasOtherOn(*this)) return;
  m_on = a_on;
  ShowMark();
  if (a_on && set) set->SwitchOffOthers(*this, a_notifies);
  if (a_notifies) onChanged.Raise(a_on);
}

void Toggle::SetGroup(Ref<ToggleSet> a_set) {
  if (m_set == a_set) return;
  if (m_set) m_set->Remove(*this);
  m_set = std::move(a_set);
  if (m_set && Running()) m_set->Add(*this);
}

void Toggle::ShowMark() {
  if (m_mark) m_mark->FadeTo(m_on ? 1.0f : 0.0f, 0);
}

void Toggle::OnFieldWritten() {
  Control::OnFieldWritten();
  ShowMark();
}

void Toggle::OnEnabled() {
  Control::OnEnabled();
  ShowMark();
  if (m_set) m_set->Add(*this);
}

void Toggle::OnDisabled() {
  Control::OnDisabled();
  if (m_set) m_set->Remove(*this);
}

void Toggle::OnPointerClick(PointerData&) {
  if (Usable()) SetOn(!m_on);
}

Toggle* ToggleSet::FirstOn() const {
  const auto found = std::ranges::find_if(m_toggles, &Toggle::On);
  return found == m_toggles.end() ? nullptr : *found;
}

void ToggleSet::OnStarted() {
  if (!m_allowsNone && !m_toggles.empty() && !FirstOn()) m_toggles.front()->SetQuietly(true);
}

void ToggleSet::Add(Toggle& a_toggle) {
  if (std::ranges::count(m_toggles, &a_toggle)) return;
  m_toggles.push_back(&a_toggle);
  if (a_toggle.On()) SwitchOffOthers(a_toggle, true);
}

bool ToggleSet::HasOtherOn(const Toggle& a_toggle) const {
  return std::ranges::any_of(m_toggles, [&](const Toggle* a_other) { return a_other != &a_toggle && a_other->On(); });
}

void ToggleSet::Remove(Toggle& a_toggle) {
  std::erase(m_toggles, &a_toggle);
  std::erase_if(m_hidden, [&](const Ref<Toggle>& a_other) { return !a_other || a_other == &a_toggle; });
  if (a_toggle.On()) m_hidden.push_back(&a_toggle);
}

void ToggleSet::SwitchOffOthers(Toggle& a_toggle, bool a_notifies) {
  const std::vector<Toggle*> toggles = m_toggles;
  for (Toggle* other : toggles) {
    if (other != &a_toggle && other->On()) other->Change(false, a_notifies);
  }
  std::vector<Ref<Toggle>> hidden;
  hidden.swap(m_hidden);
  for (const Ref<Toggle>& other : hidden) {
    if (other && other != &a_toggle && other->Group() == this && !other->Running()) other->Change(false, a_notifies);
  }
}

}  // namespace qorv
