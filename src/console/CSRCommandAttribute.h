// Marks a described method as a console command:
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

  std::string m_command;  // the name of the command; empty: the name of the method
  std::string m_description;
};

}  // namespace qorv
