// The banner of a guild: one of those that can be chosen, or that of the guild which is being founded or edited.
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
  using BannerImage = std::pair<std::string, std::string>;  // its key, and where it is

  GuildBannerPanel();
  ~GuildBannerPanel() override;

  Event<GuildBannerPanel&> del_OnClicked;

  void UpdateView(const BannerImage& a_bannerImageInfo, std::function<void()> a_onBannerLoaded);
  // Its key stays empty: the guild has it already. None: the first one that there is.
  void UpdateView(const Ref<GuildInfo>& a_guild);
  void SetSelected(bool a_selected);
  bool SelectIfCurrentGuildBanner(const std::string& a_url);
  void OnClicked() { del_OnClicked.Raise(*this); }

  const BannerImage& bannerData() const { return m_loadedBannerData; }
  const Ref<Sprite>& sprite() const;

 private:
  void SetSprite(const Ref<Sprite>& a_sprite);

  // Set in the tree.
  Ref<Picture> m_BannerIconImage;
  Ref<Picture> m_selectedImage;

  BannerImage m_loadedBannerData;
  int32_t m_fill = 0;  // pictures of earlier ones come too late
};

}  // namespace qorv
