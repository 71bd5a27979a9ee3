// A temporary value of a type that is only known at run time.
#pragma once

#include <cstring>
#include <new>

#include "foundation/types/TypeInfo.h"

namespace qorv {

class Scratch {
 public:
  explicit Scratch(const TypeInfo& a_type) : m_values(a_type.Values()) {
    m_memory = ::operator new(m_values.size, std::align_val_t(m_values.alignment));
    std::memset(m_memory, 0, m_values.size);
    if (m_values.construct) m_values.construct(m_memory);
  }
  ~Scratch() {
    if (m_values.destroy) m_values.destroy(m_memory);
    ::operator delete(m_memory, std::align_val_t(m_values.alignment));
  }
  Scratch(const Scratch&) = delete;
  Scratch& operator=(const Scratch&) = delete;
  void* Get() { return m_memory; }

 private:
  const ValueOperations& m_values;
  void* m_memory;
};

}  // namespace qorv
