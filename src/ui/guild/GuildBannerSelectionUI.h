// Lists the available guild banners. For a new guild it only reports the choice. For an existing guild, the guild
// master pays for the new banner here, and the server applies it immediately.
#pragma once

#include <cstdint>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "services/guild/GuildManager.h"

namespace qorv {

class Button;
class GuildBannerPanel;
class Label;
class Picture;
class ScrollView;

class GuildBannerSelectionUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(GuildBannerSelectionUI, Component)
 public:
  GuildBannerSelectionUI();
  ~GuildBannerSelectionUI() override;

  // Raised with the chosen banner. The panel is destroyed right after the event.
  static Event<GuildBannerPanel&> del_GuildBannerSelected;

  // a_guild is null if the guild is not created yet.
  void UpdateView(Ref<GuildInfo> a_guild, GuildMemberRole a_role);
  void CloseUI(bool a_force) override;  // does nothing during a purchase, unless a_force is true

  // --- Buttons ---
  void OnSelectButtonClicked();
  void OnPurchaseButtonClicked();  // also handles changes that are free
  void CloseButtonClicked() { CloseUI(false); }

  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void OnBannersLoaded(const GuildManager::BannerImages& a_banners);
  void BannerIconSelected(GuildBannerPanel& a_panel);
  void SetButtonsInteractive(bool a_canCreate, bool a_canChange);

  // Set by the .tree file.
  Ref<SceneObject> m_listAttachObj;
  Ref<SceneObject> m_imageTemplateGO;
  Ref<Button> m_CreationSelectButton;
  Ref<Button> m_PurchaseChangeButton;
  Ref<Button> m_FreeChangeButton;
  Ref<SceneObject> m_loadingPrompt;
  Ref<SceneObject> m_noneFoundPrompt;
  Ref<Picture> m_ChangeCurrencyIcon;
  Ref<Label> m_ChangeAmountText;

  std::vector<Ref<GuildBannerPanel>> m_bannerViews;
  Ref<ScrollView> m_scrollRect;
  int32_t m_bannersLoadingState = -1;  // -1: not requested, 0: loading, 1: loaded
  Ref<GuildInfo> m_guildInfo;
  GuildMemberRole m_localPlayerRole = GuildMemberRole::MEMBER;
  Ref<GuildBannerPanel> m_originalSelection;
  Ref<GuildBannerPanel> m_currentSelection;
  bool isFree = false;
  bool m_isChanging = false;  // true while waiting for the server
};

}  // namespace qorv
