#include "net/Connectivity.h"

#include <algorithm>

#include "foundation/logging/Guarded.h"
#include "foundation/types/Enum.h"
#include "platform/ports/SettingsPort.h"

namespace qorv {

QORV_DESCRIBE(Connectivity) {}
QORV_DESCRIBE_ENUM(Connectivity::ConnectionStrength) {
  type.In<Connectivity>();
  QORV_MEMBERS(Connectivity::ConnectionStrength, Strong, Weak, None);
}

Event<Connectivity::ConnectionStrength> Connectivity::OnConnectionStrengthChanged;

void Connectivity::OnCreateInstance() {
  Enum<PreferredNetwork>::TryParse(SettingsPort::Item("QVWWW.Network"), Network);
  const auto changed = [](ReachabilityStatus a_status) {
    if (HasInstance()) Instance()->StatusChanged(a_status);
  };
  Reachability::Check(changed);
  Reachability::AddStatusChanged(nullptr, changed);
}

Connectivity::ConnectionStrength Connectivity::StrengthOf(int32_t a_quality) {
  if (a_quality < QUALITY_LIMIT) return ConnectionStrength::Strong;
  return a_quality < 2 * QUALITY_LIMIT ? ConnectionStrength::Weak : ConnectionStrength::None;
}

void Connectivity::ChangeQuality(int32_t a_quality) {
  const ConnectionStrength before = Strength();
  m_quality = std::clamp(a_quality, 0, 3 * QUALITY_LIMIT);
  if (Strength() == before) return;
  Guarded(nullptr, "a listener of OnConnectionStrengthChanged",
          [this] { OnConnectionStrengthChanged.Raise(Strength()); });
}

bool Connectivity::IsSuccessful(QVWWW::Status a_status) {
  using enum QVWWW::Status;
  return a_status == Success || a_status == Invalid || a_status == QueueFull || a_status == TransactionCanceled ||
         a_status == DeviceBanned || a_status == OutOfDate;
}

void Connectivity::TrackWWWRequest(const QVWWW::Request& a_request) {
  if (a_request.isDone()) ChangeQuality(m_quality + (IsSuccessful(a_request.Status()) ? -1 : 1));
}

void Connectivity::StatusChanged(ReachabilityStatus a_status) {
  const bool isUsable = IsFullConnection(a_status) &&
                        (Network != PreferredNetwork::WiFiOnly || a_status == ReachabilityStatus::WiFi_Full);
  if (!isUsable && m_quality < 2 * QUALITY_LIMIT) ChangeQuality(2 * QUALITY_LIMIT);
  if (isUsable && m_quality >= 2 * QUALITY_LIMIT) ChangeQuality(QUALITY_LIMIT);
}

}  // namespace qorv
