// Shows a guild banner: one of GuildBannerSelectionUI, or the one of the guild that is being created or edited.
#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class GuildInfo;
class Picture;
class Sprite;

class GuildBannerPanel final : public Component {
  QORV_TYPE(GuildBannerPanel, Component)
 public:
  using BannerImage = std::pair<std::string, std::string>;  // key and URL

  GuildBannerPanel();
  ~GuildBannerPanel() override;

  Event<GuildBannerPanel&> del_OnClicked;

  void UpdateView(const BannerImage& a_bannerImageInfo, std::function<void()> a_onBannerLoaded);
  // Shows the guild's current banner. Its key stays empty, which means "unchanged" when the guild is saved. If a_guild
  // is null, shows the first available banner.
  void UpdateView(const Ref<GuildInfo>& a_guild);
  void SetSelected(bool a_selected);
  bool SelectIfCurrentGuildBanner(const std::string& a_url);
  void OnClicked() { del_OnClicked.Raise(*this); }

  const BannerImage& bannerData() const { return m_loadedBannerData; }
  const Ref<Sprite>& sprite() const;

 private:
  void SetSprite(const Ref<Sprite>& a_sprite);

  // Set by the .tree file.
  Ref<Picture> m_BannerIconImage;
  Ref<Picture> m_selectedImage;

  BannerImage m_loadedBannerData;
  int32_t m_fill = 0;  // number of the latest UpdateView; pictures of earlier ones are ignored
};

}  // namespace qorv
