// Base class for dialogs that search for a player by name. Derived classes process the result.
#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace qorv {

class Button;
class IPlatformUserProfile;
class LocalizationText;
class TextInput;

class PlayerHandleSearchDialog : public Component {
  QORV_TYPE(PlayerHandleSearchDialog, Component)
 public:
  PlayerHandleSearchDialog();
  ~PlayerHandleSearchDialog() override;

  std::string PlayerHandleSearch() const;  // text of the search field
  const Ref<LocalizationText>& MessageNonexistentUser() const { return m_nonexistentUser; }

  void OnEnabled() override { Refresh(); }
  virtual void Refresh();

  // --- Controls ---
  void OnSearchEntryChanged();
  void OnClickSearch();

 protected:
  virtual void ProcessSearchResults(IPlatformUserProfile* a_user) = 0;  // a_user is null if no player has this name

 private:
  // Set by the .tree file.
  Ref<Button> m_playerHandleSearchButton;
  Ref<TextInput> m_playerHandleSearchEntry;
  Ref<LocalizationText> m_nonexistentUser;
};

}  // namespace qorv
