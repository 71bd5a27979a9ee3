/*
 * Loads a banner picture asynchronously and shows it on a tile, either from a key and URL or from
 * a guild. Both UpdateView overloads take a new number from m_fill, and their callbacks compare it
 * before touching the tile, so a late answer cannot replace a newer picture. The URL kept with the
 * picture lets the tile be matched with a guild's current banner.
 */
#include "ui/guild/GuildBannerPanel.h"

#include "engine/screen/Picture.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "services/guild/GuildManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(GuildBannerPanel) {
  QORV_FIELDS(m_BannerIconImage, m_selectedImage);
  QORV_METHODS(OnClicked);
}

GuildBannerPanel::GuildBannerPanel() = default;
GuildBannerPanel::~GuildBannerPanel() = default;

const Ref<Sprite>& GuildBannerPanel::sprite() const {
  // The method returns a reference, so the empty result needs an object that outlives the call.
  static const Ref<Sprite> s_none;
  return m_BannerIconImage ? m_BannerIconImage->GetSprite() : s_none;
}
void GuildBannerPanel::SetSprite(const Ref<Sprite>& a_sprite) {
  if (m_BannerIconImage && a_sprite) m_BannerIconImage->SetSprite(a_sprite);
  // Null only hides the picture. The sprite set before stays assigned to it.
  UIUtils::SetActive(m_BannerIconImage, a_sprite != nullptr);
}

void GuildBannerPanel::UpdateView(const BannerImage& a_bannerImageInfo, std::function<void()> a_onBannerLoaded) {
  SetSprite(nullptr);
  GuildManager* guilds = GuildManager::Instance();
  if (!guilds) return;
  const int32_t fill = ++m_fill;
  guilds->LoadBannerImage(a_bannerImageInfo, [self = Ref(this), fill, onLoaded = std::move(a_onBannerLoaded)](
                                                 const BannerImage& a_banner, const Ref<Sprite>& a_picture) {
    // If a second call raises m_fill from 1 to 2 before the first answer arrives, that answer
    // still carries 1 and is dropped, along with its onLoaded.
    if (!self || self->m_fill != fill) return;
    // Set before onLoaded runs, because GuildBannerSelectionUI reads bannerData() in that
    // callback.
    self->m_loadedBannerData = a_banner;
    self->SetSprite(a_picture);
    if (onLoaded) onLoaded();
  });
}

void GuildBannerPanel::UpdateView(const Ref<GuildInfo>& a_guild) {
  const int32_t fill = ++m_fill;
  if (!a_guild) {
    GuildManager* guilds = GuildManager::Instance();
    if (!guilds) return;
    guilds->GetAvailableBannerImages(true, [self = Ref(this), fill](const GuildManager::BannerImages& a_banners) {
      // The other overload takes a further number of its own. An empty list leads to a banner with
      // empty key and URL.
      if (self && self->m_fill == fill) self->UpdateView(a_banners.empty() ? BannerImage() : a_banners[0], nullptr);
    });
    return;
  }
  if (!m_BannerIconImage) return;
  // The URL is known at once here, so bannerData() is filled before the picture has loaded.
  m_loadedBannerData = {"", a_guild->BannerImageUrl};
  if (a_guild->BannerImage) return SetSprite(SpriteHelpers::CreateSprite(a_guild->BannerImage));
  a_guild->LoadBannerImage([self = Ref(this), fill, a_guild] {
    if (self && self->m_fill == fill) self->SetSprite(SpriteHelpers::CreateSprite(a_guild->BannerImage));
  });
}

void GuildBannerPanel::SetSelected(bool a_selected) {
  UIUtils::SetActive(m_selectedImage, a_selected);
}
bool GuildBannerPanel::SelectIfCurrentGuildBanner(const std::string& a_url) {
  // Compares URLs, not keys, because the guild supplies only a URL. A tile whose banner has not
  // loaded yet has an empty URL and matches no real one.
  const bool isCurrent = m_loadedBannerData.second == a_url;
  SetSelected(isCurrent);
  return isCurrent;
}

}  // namespace qorv
