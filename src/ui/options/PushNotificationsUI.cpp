#include "ui/options/PushNotificationsUI.h"

#include <algorithm>

#include "analytics/notices/QorvPushNotificationDataManager.h"
#include "analytics/notices/QorvPushNotificationManager.h"
#include "assets/AssetCacher.h"
#include "engine/screen/Label.h"
#include "engine/screen/Toggle.h"
#include "engine/storage/Preferences.h"
#include "foundation/Busy.h"
#include "foundation/types/Describe.h"
#include "platform/device/OS.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"

namespace qorv {

QORV_DESCRIBE(PNSectionUI) {
  QORV_FIELDS(m_toggle, m_adjText);
  QORV_METHODS(OnToggle);
}
QORV_DESCRIBE(PushNotificationsUI) {
  QORV_FIELDS(m_pnSectionTID, m_pnSectionParent, m_allToggle);
  QORV_METHODS(OnToggleAll, OnCloseClicked, CloseUI);
}
QORV_DESCRIBE(EnablePNPopupUI) {
  QORV_METHODS(OnClickSettings);
}

// --- PNSectionUI ---

void PNSectionUI::Init(const std::string& a_adj, PushNotificationsUI& a_parent) {
  m_adjective = a_adj;
  m_parent = &a_parent;
  SetToggle(!Current::Info() || std::ranges::count(Current::Info()->PNFilters, a_adj) == 0);
  if (m_adjText) m_adjText->SetText(a_adj);
}
bool PNSectionUI::IsOn() const {
  return m_toggle && m_toggle->On();
}
void PNSectionUI::SetToggle(bool a_on) {
  if (m_toggle) m_toggle->SetOn(a_on);
}
void PNSectionUI::OnToggle(bool /*a_on*/) {
  if (m_parent) m_parent->ToggleFilter();
}

// --- PushNotificationsUI ---

void PushNotificationsUI::OnStarted() {
  const PushNotificationSettingsTemplate* settings = QorvPushNotificationDataManager::Settings();
  for (const std::string& category : settings ? settings->m_adjectives : std::vector<std::string>()) {
    auto* row = AssetCacher::Get().InstantiateComponent<PNSectionUI>(m_pnSectionTID);
    if (!row) continue;
    row->Init(category, *this);
    row->Owner().SetParent(m_pnSectionParent.Get(), Keep::Local);
    m_pnSections.emplace_back(row);
  }
  CheckAllTogglesOn();
  m_initialized = true;
}

void PushNotificationsUI::CheckAllTogglesOn() {
  const Busy busy(m_checkingToggles);
  if (m_allToggle)
    m_allToggle->SetOn(std::ranges::all_of(m_pnSections, [](const auto& a_row) { return a_row->IsOn(); }));
}

void PushNotificationsUI::OnToggleAll(bool a_on) {
  if (!m_initialized || m_checkingToggles) return;
  for (const Ref<PNSectionUI>& row : m_pnSections) row->SetToggle(a_on);
}

void PushNotificationsUI::ToggleFilter() {
  if (!m_initialized) return;
  m_changesMade = true;
  CheckAllTogglesOn();
  if (Current::Info())
    Current::Info()->PNFilters = SwitchedOff();  // notifications may be scheduled while this page is open
}

std::vector<std::string> PushNotificationsUI::SwitchedOff() const {
  std::vector<std::string> filters;
  for (const Ref<PNSectionUI>& row : m_pnSections) {
    if (!row->IsOn()) filters.push_back(row->Adjective());
  }
  return filters;
}

// Saves the changes, because the player may not return to this page.
void PushNotificationsUI::OnFocus(bool a_focused) {
  if (!a_focused && m_changesMade && Current::Info()) Current::Info()->ModifyPNFilters(SwitchedOff());
}

// Shown only once, and only if the player has declined notifications before.
static void OfferDeviceSettings() {
  constexpr const char* c_declined = QorvPushNotificationManager::PN_DECLINED_PLAYER_PREFS;
  if (!Preferences::Has(c_declined) || Preferences::Get(c_declined, 1) != 0) return;
  if (UIManager* screens = UIManager::Instance()) screens->OpenUI(GameSettings::Screens().EnablePNPopupTID());
  Preferences::Set(c_declined, 1);
  Preferences::Save();
}

void PushNotificationsUI::OnCloseClicked() {
  if (std::exchange(m_changesMade, false)) {
    const std::vector<std::string> filters = SwitchedOff();
    if (Current::Info()) Current::Info()->ModifyPNFilters(filters);
    if (!filters.empty()) OfferDeviceSettings();
  }
  Destroy(&Owner());
}

void EnablePNPopupUI::OnClickSettings() {
  OS::OpenSettingsForApp();
}

}  // namespace qorv
