#include "store/purchases/ITransactionState.h"

#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(ITransactionState) {
  type.Namespace("Store");
}

void ITransactionState::Fail(const std::string& a_error) {
  if (m_result == 0) m_result = -1;
  m_resultMsg = a_error;
  m_isComplete = true;
}

void ITransactionState::Guard(const std::function<void()>& a_work) {
  try {
    a_work();
  } catch (const std::exception& error) {
    Fail(error.what());
  }
}

Routine ITransactionState::GuardCR(Ref<ITransactionState> a_self, Routine a_work) {
  try {
    co_await Through(std::move(a_work));
  } catch (const std::exception& error) {
    a_self->Fail(error.what());
  }
}

RoutineHandle ITransactionState::Run(Routine a_work, const char* a_name) {
  return Runnable::Run(GuardCR(this, std::move(a_work)), a_name);
}

}  // namespace qorv
