// Informs the player that the items of a purchased bundle are in the mailbox, with a button that opens it.
#pragma once

#include <string>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"

namespace qorv {

class Visual;

class BundlePurchaseNoSafeUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(BundlePurchaseNoSafeUI, Component)
 public:
  BundlePurchaseNoSafeUI();
  ~BundlePurchaseNoSafeUI() override;

  void SetBundleName(const std::string& a_name);
  void CloseUI(bool /*a_force*/) override { Close(); }

  // Called by name from the .tree file.
  void OnCollectButtonClicked();
  void Close();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Set by the .tree file.
  Ref<Visual> m_bundleTitleText;
  int32_t m_mailboxPanelTID = 0;
};

}  // namespace qorv
