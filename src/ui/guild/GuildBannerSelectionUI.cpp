/*
 * Builds a tile for each offered banner, tracks which one the player picks, and either reports the
 * choice or sends a paid change to the server. The banner list is requested once, and
 * m_bannersLoadingState records how far that has got. UpdateView may be called before the list
 * arrives: it stores guild and role, and OnBannersLoaded calls it again to apply them. Tiles load
 * their pictures separately, so the guild's current banner may be recognised later still, in a
 * tile's own callback. While a change is pending, m_isChanging blocks new picks and an ordinary
 * close.
 */
#include "ui/guild/GuildBannerSelectionUI.h"

#include "client/input/InputManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "services/guild/QorvGuildManager.h"
#include "services/guild/QueuedGuildRequest.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/guild/GuildConfig.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/guild/GuildBannerPanel.h"
#include "ui/hud/ResourceSettings.h"

namespace qorv {

QORV_DESCRIBE(GuildBannerSelectionUI) {
  QORV_FIELDS(m_listAttachObj, m_imageTemplateGO, m_CreationSelectButton, m_PurchaseChangeButton, m_FreeChangeButton,
              m_loadingPrompt, m_noneFoundPrompt, m_ChangeCurrencyIcon, m_ChangeAmountText);
  QORV_METHODS(OnSelectButtonClicked, OnPurchaseButtonClicked, CloseButtonClicked);
}

Event<GuildBannerPanel&> GuildBannerSelectionUI::del_GuildBannerSelected;

GuildBannerSelectionUI::GuildBannerSelectionUI() = default;
GuildBannerSelectionUI::~GuildBannerSelectionUI() = default;

// --- Banners ---

void GuildBannerSelectionUI::OnEnabled() {
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds) return;
  const ResourceData& cost = guilds->GetGuildConfig().ChangeGuildBannerResourceCost();
  // Must be known before UpdateView below, which chooses between the purchase button and the free
  // button by it.
  isFree = cost.Amount() == 0;
  SpriteDisplayData::UpdateImage(m_ChangeCurrencyIcon,
                                 GameSettings::Resources().GetResourceIcon(cost.ResourceType(), true));
  if (m_ChangeAmountText) m_ChangeAmountText->SetText(std::to_string(cost.Amount()));
  // Stays visible while the list is loading. If the list is already there, the prompt is switched
  // off again below, also when there is no guild.
  UIUtils::SetActive(m_loadingPrompt, true);
  if (m_bannersLoadingState == 1 && m_guildInfo) UpdateView(m_guildInfo, m_localPlayerRole);
  if (m_bannersLoadingState == 1) UIUtils::SetActive(m_loadingPrompt, false);
  if (m_bannersLoadingState == -1) {
    // Set before the request, so that enabling the screen again does not send a second one, and so
    // that a callback that runs at once can set the state to 1 without being overwritten.
    m_bannersLoadingState = 0;
    guilds->GetAvailableBannerImages(true, [self = Ref(this)](const GuildManager::BannerImages& a_banners) {
      if (self) self->OnBannersLoaded(a_banners);
    });
  }
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
}
void GuildBannerSelectionUI::OnDestroyed() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
}
void GuildBannerSelectionUI::CloseUI(bool a_force) {
  if (a_force || !m_isChanging) Destroy(&Owner());
}

void GuildBannerSelectionUI::OnBannersLoaded(const GuildManager::BannerImages& a_banners) {
  UIUtils::SetActive(m_loadingPrompt, false);
  m_scrollRect = Owner().GetInChildren<ScrollView>(true);
  for (const GuildManager::BannerImage& banner : a_banners) {
    // The entry with this key is left out of the choice.
    if (banner.first == "DefaultBanner" || !m_imageTemplateGO) continue;
    // The template is active while it is copied and is switched off after the loop, so that it
    // does not appear as a tile itself.
    m_imageTemplateGO->SetActive(true);
    SceneObject* tile = SceneObject::Clone(*m_imageTemplateGO, m_listAttachObj.Get());
    const Ref<GuildBannerPanel> panel(tile->Get<GuildBannerPanel>());
    if (!panel) continue;
    m_bannerViews.push_back(panel);
    panel->del_OnClicked.Add(this, &GuildBannerSelectionUI::BannerIconSelected);
    // The URL that identifies the guild's current banner is known only after loading.
    panel->UpdateView(banner, [self = Ref(this), panel] {
      if (!self || !self->m_guildInfo || panel->bannerData().second != self->m_guildInfo->BannerImageUrl) return;
      self->m_originalSelection = panel;
      if (self->m_currentSelection) return;  // the player has already selected another banner
      self->m_currentSelection = panel;
      panel->SetSelected(true);
    });
  }
  UIUtils::SetActive(m_imageTemplateGO, false);
  // Must be set before UpdateView, which otherwise stops before it reaches the tiles.
  m_bannersLoadingState = 1;
  UpdateView(m_guildInfo, m_localPlayerRole);
}

void GuildBannerSelectionUI::UpdateView(Ref<GuildInfo> a_guild, GuildMemberRole a_role) {
  m_guildInfo = std::move(a_guild);
  m_localPlayerRole = a_role;
  if (m_currentSelection) m_currentSelection->SetSelected(false);
  m_currentSelection = nullptr;
  // A new guild shows the creation button. For an existing guild, its master sees the purchase
  // button or, at a cost of 0, the free one. Other members see none of the three.
  const bool canChange = m_guildInfo && a_role == GuildMemberRole::MASTER;
  UIUtils::SetActive(m_CreationSelectButton, !m_guildInfo);
  UIUtils::SetActive(m_PurchaseChangeButton, canChange && !isFree);
  UIUtils::SetActive(m_FreeChangeButton, canChange && isFree);
  // The selection has just been cleared, so nothing can be confirmed until the player clicks a
  // tile.
  SetButtonsInteractive(false, false);
  // Too early to touch the tiles. Guild and role are stored already, and OnBannersLoaded repeats
  // the call.
  if (!Running() || m_bannersLoadingState != 1) return;
  UIUtils::SetActive(m_loadingPrompt, false);
  if (m_bannerViews.empty()) {
    UIUtils::SetActive(m_noneFoundPrompt, true);
    UIUtils::SetActive(m_CreationSelectButton, false);
    UIUtils::SetActive(m_PurchaseChangeButton, false);
    UIUtils::SetActive(m_FreeChangeButton, false);
    return;
  }
  // Without a URL there is no current banner to mark. An empty URL would also match every tile
  // that has not loaded yet.
  if (!m_guildInfo || m_guildInfo->BannerImageUrl.empty()) return;
  for (const Ref<GuildBannerPanel>& panel : m_bannerViews) {
    // Goes through all the tiles without stopping, because the call also removes the mark from
    // those that do not match.
    if (panel->SelectIfCurrentGuildBanner(m_guildInfo->BannerImageUrl)) {
      m_originalSelection = m_currentSelection = panel;
    }
  }
}

// --- Selection and purchase ---

void GuildBannerSelectionUI::SetButtonsInteractive(bool a_canCreate, bool a_canChange) {
  UIUtils::SetInteractive(m_CreationSelectButton, a_canCreate);
  // The flag is checked here as well, so a caller cannot enable the change buttons while a request
  // is pending.
  UIUtils::SetInteractive(m_PurchaseChangeButton, a_canChange && !m_isChanging);
  UIUtils::SetInteractive(m_FreeChangeButton, a_canChange && !m_isChanging);
}

void GuildBannerSelectionUI::BannerIconSelected(GuildBannerPanel& a_panel) {
  // Keeps the selection on the banner that was sent to the server until the answer arrives.
  if (m_isChanging) return;
  if (m_currentSelection) m_currentSelection->SetSelected(false);
  m_currentSelection = &a_panel;
  a_panel.SetSelected(true);
  // Any banner will do for a new guild, but a change needs one that differs from the current
  // banner. While the current banner is unknown, m_originalSelection is null and every tile counts
  // as different.
  SetButtonsInteractive(true, m_currentSelection != m_originalSelection);
}

void GuildBannerSelectionUI::OnSelectButtonClicked() {
  // Raised before closing, because listeners receive the panel itself, which belongs to this
  // screen.
  if (m_currentSelection) del_GuildBannerSelected.Raise(*m_currentSelection);
  CloseUI(false);
}

void GuildBannerSelectionUI::OnPurchaseButtonClicked() {
  if (!m_currentSelection || m_isChanging) return;
  m_isChanging = true;  // prevents a second payment
  SetButtonsInteractive(false, false);
  const auto onDone = [self = Ref(this), banner = m_currentSelection] {
    if (!self) return;
    del_GuildBannerSelected.Raise(*banner);
    // Has to be forced: m_isChanging is still true after a success, and an ordinary close would be
    // refused.
    self->CloseUI(true);
  };
  const auto onError = [self = Ref(this)](const Ref<LocalizationText>& a_why) {
    // Shown even if the screen is gone by now, so the player still learns that the change failed.
    QorvPlatformMessageBox::QorvOK(nullptr, a_why);
    if (!self) return;
    // Must be reset first, because SetButtonsInteractive keeps the change buttons off while it is
    // true.
    self->m_isChanging = false;
    self->SetButtonsInteractive(true, self->m_currentSelection != self->m_originalSelection);
  };
  ServerActionManager::Get().EnqueueVTSRequest(
      New<ChangeGuildBannerQueuedRequest>(m_currentSelection->bannerData().first, onDone, onError));
}

}  // namespace qorv
