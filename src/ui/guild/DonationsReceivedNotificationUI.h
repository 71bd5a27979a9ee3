// Who of the guild has given tokens for the player's request since he last looked, and how far the request is.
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

// One of them: the name of his town, and how much he gave.
class DonationReceivedEntry final : public Component {
  QORV_TYPE(DonationReceivedEntry, Component)
 public:
  void UpdateView(const TokenDonation& a_donation);

 private:
  // Set in the tree.
  Ref<Label> m_townNameText;
  Ref<Label> m_tokenAmtText;
};

class DonationsReceivedNotificationUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(DonationsReceivedNotificationUI, Component)
 public:
  DonationsReceivedNotificationUI();
  ~DonationsReceivedNotificationUI() override;
  // None without such a screen.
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
  std::vector<TokenDonation> NewDonations() const;  // one of each donor

  // Set in the tree.
  Ref<Visual> m_TitleText;
  Ref<LocalizationText> m_TitleLT;
  Ref<Picture> m_donationProgressBarFill;
  Ref<Label> m_donationProgressText;
  Ref<DonationsReceivedTokenPanel> m_unitView;
  int32_t m_tokenDonationEntryTID = 0;
  Ref<SceneObject> m_tokenDonationEntryParent;

  Ref<TokenRequest> m_tokenRequest;  // the player's own
  bool isEnabled = false;
  DateTime m_lastUpdateTime;
  std::vector<Ref<DonationReceivedEntry>> m_createdEntries;
};

}  // namespace qorv
