// Checks whether the account service responds.
#pragma once

#include <string>

#include "engine/routines/Routine.h"

namespace qorv {

class PingService : public Object {
  QORV_TYPE(PingService, Object)
 public:
  void Ping();  // does nothing while a ping is running
  bool IsDone() const { return m_isDone; }
  bool IsSuccessful() const { return m_result == 0; }
  int32_t Result() const { return m_result; }  // status code of the service, or -1 without a valid response
  const std::string& ResultMsg() const { return m_resultMsg; }
  std::string ToString() const override;

 private:
  static Routine PingInternal(Ref<PingService> a_self);

  bool m_isDone = false;
  bool m_running = false;
  int32_t m_result = -1;
  std::string m_resultMsg;
};

}  // namespace qorv
