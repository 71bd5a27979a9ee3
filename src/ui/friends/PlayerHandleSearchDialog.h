// Looks for a player by his name. What comes of it is up to the dialog that derives from this.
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

  std::string PlayerHandleSearch() const;  // what is written
  const Ref<LocalizationText>& MessageNonexistentUser() const { return m_nonexistentUser; }

  void OnEnabled() override { Refresh(); }
  virtual void Refresh();

  // --- Its controls ---
  void OnSearchEntryChanged();
  void OnClickSearch();

 protected:
  virtual void ProcessSearchResults(IPlatformUserProfile* a_user) = 0;  // none: nobody is called so

 private:
  // Set in the tree.
  Ref<Button> m_playerHandleSearchButton;
  Ref<TextInput> m_playerHandleSearchEntry;
  Ref<LocalizationText> m_nonexistentUser;
};

}  // namespace qorv
