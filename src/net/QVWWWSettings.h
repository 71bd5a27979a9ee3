// The settings of QVWWW. The text resource "QVWWW" contains one line for each: timeout, preferred network, offline
// mode, length of the transaction queue, and whether that length is enforced.
#pragma once

#include "net/QVWWW.h"
#include "platform/ports/AppSettings.h"

namespace qorv {

class QVWWWSettings : public Object, public IMutableAppSettings {
  QORV_TYPE(QVWWWSettings, Object)
 public:
  static std::string Prefix() { return "QVWWW"; }

  void Load() override;
  std::string GroupName() const override { return "QV WWW"; }
  bool IsValid() const override;
  std::string Item(const std::string& a_key) const override;
  void SetItem(const std::string& a_key, const std::string& a_value) override;

  std::string m_requestTimeout = "20.0";
  PreferredNetwork m_preferredNetwork = PreferredNetwork::Any;
  int32_t m_queueDepth = 20;
  bool m_queueHardLimited = false;
  bool m_alwaysOffline = false;
};

}  // namespace qorv
