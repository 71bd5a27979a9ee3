// Lists the guild members who have donated tokens for the player's request since the last visit, and shows the progress
// of the request.
#pragma once

#include <cstdint>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class DonationsReceivedTokenPanel;
class Label;
class LocalizationText;
class Picture;
class TokenDonation;
class TokenRequest;
class Visual;

// One donor: name and number of tokens.
class DonationReceivedEntry final : public Component {
  QORV_TYPE(DonationReceivedEntry, Component)
 public:
  void UpdateView(const TokenDonation& a_donation);

 private:
  // Set by the .tree file.
  Ref<Label> m_townNameText;
  Ref<Label> m_tokenAmtText;
};

class DonationsReceivedNotificationUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(DonationsReceivedNotificationUI, Component)
 public:
  DonationsReceivedNotificationUI();
  ~DonationsReceivedNotificationUI() override;
  // Returns null if the screen does not exist.
  static DonationsReceivedNotificationUI* Open(Ref<TokenRequest> a_tokenRequest, DateTime a_lastUpdateTime);

  void Init(Ref<TokenRequest> a_tokenRequest, DateTime a_lastUpdateTime);
  void UpdateView();
  void DestroyCreatedEntries();
  void CloseButtonClicked();
  void CloseUI(bool /*a_force*/) override { CloseButtonClicked(); }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ShowTarget();
  std::vector<TokenDonation> NewDonations() const;  // sums up the donations of each player

  // Set by the .tree file.
  Ref<Visual> m_TitleText;
  Ref<LocalizationText> m_TitleLT;
  Ref<Picture> m_donationProgressBarFill;
  Ref<Label> m_donationProgressText;
  Ref<DonationsReceivedTokenPanel> m_unitView;
  int32_t m_tokenDonationEntryTID = 0;
  Ref<SceneObject> m_tokenDonationEntryParent;

  Ref<TokenRequest> m_tokenRequest;  // the local player's request
  bool isEnabled = false;
  DateTime m_lastUpdateTime;
  std::vector<Ref<DonationReceivedEntry>> m_createdEntries;
};

}  // namespace qorv
