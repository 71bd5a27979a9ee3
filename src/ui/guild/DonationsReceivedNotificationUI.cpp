#include "ui/guild/DonationsReceivedNotificationUI.h"

#include <fmt/format.h>

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/game/Current.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/flow/OpenScreen.h"
#include "ui/guild/DonationsReceivedTokenPanel.h"

namespace qorv {

QORV_DESCRIBE(DonationReceivedEntry) {
  QORV_FIELDS(m_townNameText, m_tokenAmtText);
}
QORV_DESCRIBE(DonationsReceivedNotificationUI) {
  QORV_FIELDS(m_TitleText, m_TitleLT, m_donationProgressBarFill, m_donationProgressText, m_unitView,
              m_tokenDonationEntryTID, m_tokenDonationEntryParent);
  QORV_METHODS(CloseButtonClicked);
}

void DonationReceivedEntry::UpdateView(const TokenDonation& a_donation) {
  if (m_tokenAmtText) m_tokenAmtText->SetText(fmt::format("x{}", a_donation.m_amount));
  if (!m_townNameText) return;
  m_townNameText->SetText("");
  QorvUserManager::Get().LoadUser(a_donation.m_playerID, [name = m_townNameText](IAuthUser& a_user) {
    if (name) name->SetText(EscapeTags(a_user.userName()));
  });
}

DonationsReceivedNotificationUI::DonationsReceivedNotificationUI()
    : m_TitleLT(New<LocalizationText>("Donation", "ReceivedTitle")) {}
DonationsReceivedNotificationUI::~DonationsReceivedNotificationUI() = default;

DonationsReceivedNotificationUI* DonationsReceivedNotificationUI::Open(Ref<TokenRequest> a_tokenRequest,
                                                                       DateTime a_lastUpdateTime) {
  auto* screen = OpenScreen<DonationsReceivedNotificationUI>(&QorvUISettings::DonationsReceivedUpdateTID);
  if (screen) screen->Init(std::move(a_tokenRequest), a_lastUpdateTime);
  return screen;
}

void DonationsReceivedNotificationUI::Init(Ref<TokenRequest> a_tokenRequest, DateTime a_lastUpdateTime) {
  m_tokenRequest = std::move(a_tokenRequest);
  m_lastUpdateTime = a_lastUpdateTime;
  if (isEnabled) UpdateView();
}
void DonationsReceivedNotificationUI::OnEnabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
  UIUtils::SetText(m_TitleText, m_TitleLT);
  if (m_tokenRequest) UpdateView();
  isEnabled = true;
}
void DonationsReceivedNotificationUI::OnDisabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
  DestroyCreatedEntries();
}
void DonationsReceivedNotificationUI::CloseButtonClicked() {
  Destroy(&Owner());
}
void DonationsReceivedNotificationUI::DestroyCreatedEntries() {
  for (const Ref<DonationReceivedEntry>& entry : std::exchange(m_createdEntries, {})) {
    if (entry) Destroy(&entry->Owner());
  }
}

void DonationsReceivedNotificationUI::ShowTarget() {
  const TownInstance* town = Current::PlayerTown();
  if (!m_unitView || !town || !town->Data) return;
  const int32_t id = m_tokenRequest->m_data->TemplateID();
  if (As<TowerTokenRequestData>(m_tokenRequest->m_data.Get())) {
    if (DefenseTowerUnitData* tower = town->Data->GetTowerDataByID(id)) m_unitView->LoadDefenseTowerData(tower, false);
  } else if (CitizenData* unit = town->Data->GetCitizenDataByID(id)) {
    m_unitView->LoadCitizenData(unit, false, false, false);
  }
}

std::vector<TokenDonation> DonationsReceivedNotificationUI::NewDonations() const {
  std::vector<TokenDonation> totals;
  for (const Ref<TokenDonation>& donation : m_tokenRequest->m_data->DonationRecord()) {
    if (!donation || donation->m_donationTime.AsDateTime() <= m_lastUpdateTime) continue;
    const auto known = std::ranges::find(totals, donation->m_playerID, &TokenDonation::m_playerID);
    if (known == totals.end()) {
      totals.push_back(*donation);
    } else {
      known->m_amount += donation->m_amount;
    }
  }
  return totals;
}

void DonationsReceivedNotificationUI::UpdateView() {
  if (!m_tokenRequest || !m_tokenRequest->m_data) return;
  const TokenRequestData& data = *m_tokenRequest->m_data;
  ShowTarget();
  const float share = static_cast<float>(data.AmountReceived()) / static_cast<float>(std::max(data.Amount(), 1));
  if (m_donationProgressBarFill) m_donationProgressBarFill->SetFillAmount(data.Completed() ? 1 : share);
  if (m_donationProgressText)
    m_donationProgressText->SetText(fmt::format("{}/{}", data.AmountReceived(), data.Amount()));
  DestroyCreatedEntries();
  for (const TokenDonation& donor : NewDonations()) {
    auto* entry = AssetCacher::Get().InstantiateComponent<DonationReceivedEntry>(m_tokenDonationEntryTID,
                                                                                 m_tokenDonationEntryParent.Get());
    if (!entry) continue;
    entry->UpdateView(donor);
    m_createdEntries.push_back(entry);
  }
}

}  // namespace qorv
