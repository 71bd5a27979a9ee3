#include "foundation/collections/QueueList.h"

#include <fmt/format.h>

#include <stdexcept>

#include "foundation/Errors.h"
#include "foundation/logging/Log.h"

namespace qorv {

LogSubSystem& QueueListBase::SubSys = LogSubSystem::Create("QueueList", LogLevel::All, LogLevel::Status);

void QueueListBase::ThrowEmptyDequeue() {
  throw IndexOutOfRange("Cannot dequeue from an empty queue.");
}
void QueueListBase::ThrowEmptyPeek() {
  throw IndexOutOfRange("Cannot peek an empty queue.");
}
void QueueListBase::ThrowOutOfRange(int32_t a_index, int32_t a_size) {
  throw IndexOutOfRange(fmt::format("Index out of range. Should be 0 <= {} < {}", a_index, a_size));
}
void QueueListBase::ThrowNoCapacity(int32_t a_capacity) {
  throw std::invalid_argument(fmt::format("A queue list needs at least one slot, not {}.", a_capacity));
}
void QueueListBase::ThrowMissingItem() {
  throw std::invalid_argument("The item is null.");
}
void QueueListBase::ThrowDuplicate() {
  throw std::runtime_error("Adding duplicate key not allowed.");
}

}  // namespace qorv
