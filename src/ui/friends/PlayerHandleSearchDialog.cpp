#include "ui/friends/PlayerHandleSearchDialog.h"

#include "engine/screen/Button.h"
#include "engine/screen/TextInput.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/friends/QorvUserManager.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(PlayerHandleSearchDialog) {
  QORV_FIELDS(m_playerHandleSearchButton, m_playerHandleSearchEntry, m_nonexistentUser);
  QORV_METHODS(OnSearchEntryChanged, OnClickSearch);
}

PlayerHandleSearchDialog::PlayerHandleSearchDialog() = default;
PlayerHandleSearchDialog::~PlayerHandleSearchDialog() = default;

std::string PlayerHandleSearchDialog::PlayerHandleSearch() const {
  return m_playerHandleSearchEntry ? m_playerHandleSearchEntry->Text() : "";
}
void PlayerHandleSearchDialog::Refresh() {
  if (Running()) OnSearchEntryChanged();
}
void PlayerHandleSearchDialog::OnSearchEntryChanged() {
  UIUtils::SetInteractive(m_playerHandleSearchButton, !PlayerHandleSearch().empty());
}

void PlayerHandleSearchDialog::OnClickSearch() {
  if (PlayerHandleSearch().empty()) return;
  QorvUserManager::Get().FindUserByName(
      PlayerHandleSearch(), [self = Ref<PlayerHandleSearchDialog>(this)](const PlatformUsers& a_users) {
        if (self) self->ProcessSearchResults(a_users.empty() ? nullptr : a_users.front().Get());
      });
}

}  // namespace qorv
