// Asks the account service whether it answers.
#pragma once

#include <string>

#include "engine/routines/Routine.h"

namespace qorv {

class PingService : public Object {
  QORV_TYPE(PingService, Object)
 public:
  void Ping();  // nothing while one runs
  bool IsDone() const { return m_isDone; }
  bool IsSuccessful() const { return m_result == 0; }
  int32_t Result() const { return m_result; }  // what the service says; -1: nothing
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
