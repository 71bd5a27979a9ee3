// Makes a described method a command of the console:
//
//   type.Method("AddGold", &Self::AddGold).Parameter("a_amount").With(New<CSRCommandAttribute>("AddGold <amount>"));
#pragma once

#include <string>

#include "foundation/types/TypeInfo.h"

namespace qorv {

class CSRCommandAttribute final : public Mark {
  QORV_TYPE(CSRCommandAttribute, Mark)
 public:
  CSRCommandAttribute() = default;
  explicit CSRCommandAttribute(std::string a_description, std::string a_command = "")
      : m_command(std::move(a_command)), m_description(std::move(a_description)) {}

  std::string ToString() const;

  std::string m_command;  // what is typed; empty: the method's own name
  std::string m_description;
};

}  // namespace qorv
