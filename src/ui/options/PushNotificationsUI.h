// The options page for push notifications: a toggle for each category, and one for all of them. Changes are saved when
// the page is closed or the game loses the focus.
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
  PushNotificationsUI* m_parent = nullptr;  // the page that contains this row
};

class PushNotificationsUI final : public Component {
  QORV_TYPE(PushNotificationsUI, Component)
 public:
  PushNotificationsUI() = default;

  void OnToggleAll(bool a_on);
  void ToggleFilter();  // called when a row is toggled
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

// Popup that opens the device's settings, where the player can enable notifications.
class EnablePNPopupUI final : public Component {
  QORV_TYPE(EnablePNPopupUI, Component)
 public:
  EnablePNPopupUI() = default;
  void OnClickSettings();
};

}  // namespace qorv
