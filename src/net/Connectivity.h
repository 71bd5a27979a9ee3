// Estimates the quality of the connection from the results of recent requests.
#pragma once

#include "net/QVWWW.h"

namespace qorv {

class Connectivity : public Singleton<Connectivity> {
  QORV_TYPE(Connectivity, Singleton<Connectivity>)
 public:
  enum class ConnectionStrength : int32_t { Strong = 0, Weak = 10, None = 20 };
  static constexpr int32_t QUALITY_LIMIT = 10;  // number of failed requests that lowers the strength by one level

  static Event<ConnectionStrength> OnConnectionStrengthChanged;

  void OnCreateInstance() override;
  ConnectionStrength Strength() const { return StrengthOf(m_quality); }
  int32_t RawStrength() const { return m_quality; }
  // Ignores requests that are not done.
  void TrackWWWRequest(const QVWWW::Request& a_request);
  static bool IsSuccessful(QVWWW::Status a_status);
  void StatusChanged(ReachabilityStatus a_status);

  PreferredNetwork Network = PreferredNetwork::Any;

 private:
  static ConnectionStrength StrengthOf(int32_t a_quality);
  void ChangeQuality(int32_t a_quality);

  int32_t m_quality = 0;  // 0 is best, 30 worst
};
QORV_ENUM(Connectivity::ConnectionStrength)

}  // namespace qorv
