// The banners that a guild can choose from. Whoever founds one takes a banner along; the master of a guild that exists
// changes it here at once, for a price.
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

  // With the one that was chosen, which ends right after.
  static Event<GuildBannerPanel&> del_GuildBannerSelected;

  // None: the guild is still to be founded.
  void UpdateView(Ref<GuildInfo> a_guild, GuildMemberRole a_role);
  void CloseUI(bool a_force) override;

  // --- Its buttons ---
  void OnSelectButtonClicked();
  void OnPurchaseButtonClicked();  // also for a change that is free
  void CloseButtonClicked() { CloseUI(false); }

  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void OnBannersLoaded(const GuildManager::BannerImages& a_banners);
  void BannerIconSelected(GuildBannerPanel& a_panel);
  void SetButtonsInteractive(bool a_canCreate, bool a_canChange);

  // Set in the tree.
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
  int32_t m_bannersLoadingState = -1;  // 0: asked for, 1: there
  Ref<GuildInfo> m_guildInfo;
  GuildMemberRole m_localPlayerRole = GuildMemberRole::MEMBER;
  Ref<GuildBannerPanel> m_originalSelection;
  Ref<GuildBannerPanel> m_currentSelection;
  bool isFree = false;
  bool m_isChanging = false;  // the server has not answered yet
};

}  // namespace qorv
