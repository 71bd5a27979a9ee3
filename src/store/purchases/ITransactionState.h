// One step of a purchase. After Execute, the caller checks IsComplete once per frame. An exception makes the
// step fail.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/routines/Routine.h"

namespace qorv {

class ITransactionState : public Object {
  QORV_TYPE(ITransactionState, Object)
 public:
  bool IsComplete() const { return m_isComplete; }
  virtual bool IsSuccessful() const { return m_result == 0; }
  virtual bool MayTimeout() const { return false; }
  int32_t ResponseCode() const { return m_result; }
  void SetResponseCode(int32_t a_code) { m_result = a_code; }
  const std::string& ResponseMessage() const { return m_resultMsg; }
  virtual void Execute() = 0;

  void Fail(const std::string& a_error);

 protected:
  void Begin() {
    m_isComplete = false;
    m_result = -1;
  }
  // Runs a coroutine as part of this step.
  RoutineHandle Run(Routine a_work, const char* a_name);
  void Guard(const std::function<void()>& a_work);

  bool m_isComplete = false;
  int32_t m_result = -1;  // -1 until there is a response
  std::string m_resultMsg;

 private:
  static Routine GuardCR(Ref<ITransactionState> a_self, Routine a_work);
};

}  // namespace qorv
