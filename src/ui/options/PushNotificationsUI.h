// The page of the options on which the player switches kinds of reminders off: a row for each category, and a switch
// for all. What he has changed is stored when he closes it, or leaves the game.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Label;
class PushNotificationsUI;
class Toggle;

class PNSectionUI final : public Component {
  QORV_TYPE(PNSectionUI, Component)
 public:
  PNSectionUI() = default;

  void Init(const std::string& a_adj, PushNotificationsUI& a_parent);
  const std::string& Adjective() const { return m_adjective; }
  bool IsOn() const;
  void SetToggle(bool a_on);
  void OnToggle(bool a_on);

 private:
  Ref<Toggle> m_toggle;
  Ref<Label> m_adjText;
  std::string m_adjective;
  PushNotificationsUI* m_parent = nullptr;  // around it
};

class PushNotificationsUI final : public Component {
  QORV_TYPE(PushNotificationsUI, Component)
 public:
  PushNotificationsUI() = default;

  void OnToggleAll(bool a_on);
  void ToggleFilter();  // a row was switched
  void CheckAllTogglesOn();
  void OnCloseClicked();
  void CloseUI(bool /*a_force*/) { OnCloseClicked(); }

  void OnStarted() override;
  void OnFocus(bool a_focused) override;

 private:
  std::vector<std::string> SwitchedOff() const;

  int32_t m_pnSectionTID = 0;
  Ref<SceneObject> m_pnSectionParent;
  Ref<Toggle> m_allToggle;
  std::vector<Ref<PNSectionUI>> m_pnSections;
  bool m_changesMade = false;
  bool m_initialized = false;
  bool m_checkingToggles = false;
};

// Leads to the device's own settings, which may hold reminders back.
class EnablePNPopupUI final : public Component {
  QORV_TYPE(EnablePNPopupUI, Component)
 public:
  EnablePNPopupUI() = default;
  void OnClickSettings();
};

}  // namespace qorv
