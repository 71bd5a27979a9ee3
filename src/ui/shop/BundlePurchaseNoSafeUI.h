// Tells that a bundle was bought whose goods wait in the mailbox, and leads there.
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

  void SetName(const std::string& a_name);
  void CloseUI(bool /*a_force*/) override { Close(); }

  // Called by name.
  void OnCollectButtonClicked();
  void Close();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Set in the tree.
  Ref<Visual> m_bundleTitleText;
  int32_t m_mailboxPanelTID = 0;
};

}  // namespace qorv
