#include "services/login/LocalClientUser.h"

#include "foundation/types/Describe.h"
#include "services/friends/LocalPlayerHandle.h"

namespace qorv {

QORV_DESCRIBE(LocalClientUser) {}

LocalClientUser::LocalClientUser() = default;
LocalClientUser::~LocalClientUser() = default;

LocalPlayerHandle* LocalClientUser::playerHandle() const {
  return m_playerHandle.Get();
}
void LocalClientUser::SetPlayerHandle(Ref<LocalPlayerHandle> a_handle) {
  m_playerHandle = std::move(a_handle);
}
void LocalClientUser::UpdatePlayerHandle(Ref<LocalPlayerHandle> a_handle) {
  if (m_playerHandle) {
    m_playerHandle->CopyFrom(a_handle.Get());
  } else {
    m_playerHandle = std::move(a_handle);
  }
}
void LocalClientUser::ClearImage() {
  if (m_playerHandle) m_playerHandle->ClearImage();
}

}  // namespace qorv
