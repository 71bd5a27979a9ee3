#include "services/friends/AvatarData.h"

#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LocalClientUser.h"
#include "services/login/providers/SocialUser.h"

namespace qorv {

QORV_DESCRIBE(AvatarData) {}

AvatarData::AvatarData(std::string a_key, std::string a_url) : m_key(std::move(a_key)), m_url(std::move(a_url)) {
  Runnable::Run(LoadAvatarImage(this), "LoadAvatarImage" + m_url);
}
AvatarData::~AvatarData() = default;

void AvatarData::ImageLoaded(Ref<Texture> a_picture) {
  m_cachedTexture = std::move(a_picture);
  m_loaded = true;
  OnImageLoaded.Raise();
}

// Starts in the next frame, so that callers can add a listener to OnImageLoaded before that.
Routine AvatarData::LoadAvatarImage(Ref<AvatarData> a_self) {
  co_await NextFrame();
  if (!a_self->m_url.empty()) {
    const std::function<void(Ref<Texture>)> onLoaded = [&a_self](Ref<Texture> a_picture) {
      if (a_picture) a_self->ImageLoaded(std::move(a_picture));
    };
    co_await Through(PlayerHandle::DownloadAvatar(a_self->m_url, onLoaded));
    co_return;
  }
  const Ref<LocalClientUser> user = QorvUserManager::LocalClientUser();
  for (const AuthenProvider provider : Enum<AuthenProvider>::Values()) {
    if (!user || Enum_Extension::GetDescription(provider) != a_self->m_key) continue;
    const auto params = New<SocialUser::ImageLoadParams>(SocialUser::ImageSize::Normal);
    user->LoadAccountImage(provider, params, [a_self, user, provider](bool a_isLoaded) {
      if (a_isLoaded) a_self->ImageLoaded(user->GetAccountImage(provider));
    });
    co_return;
  }
}

}  // namespace qorv
