// Marks for exporting game content to flat report tables: a class becomes a table, and its marked fields, properties
// and methods become columns. They are meant for an external export tool; nothing in this project reads them.
//
//   type.With(New<ETLObjectAttribute>("crystal_attribute"));
//   type.Add("Rarity", &Self::Rarity).With(New<ETLDataAttribute>());
//   type.Method("GenerateID", &Self::GenerateID).With(New<ETLDataAttribute>("template_id"));
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/types/TypeInfo.h"

namespace qorv {

class ETLObjectAttribute final : public Mark {
  QORV_TYPE(ETLObjectAttribute, Mark)
 public:
  explicit ETLObjectAttribute(std::string a_name) : Name(std::move(a_name)) {}
  std::string Name;  // of the table
};

class ETLDataAttribute final : public Mark {
  QORV_TYPE(ETLDataAttribute, Mark)
 public:
  explicit ETLDataAttribute(std::optional<std::string> a_name = std::nullopt) : Name(std::move(a_name)) {}
  std::optional<std::string> Name;  // of the column; nullopt: the export tool chooses it
};

// For settings assets that the export tool creates itself.
class CreateETLObjectTypeAttribute final : public Mark {
  QORV_TYPE(CreateETLObjectTypeAttribute, Mark)
 public:
  explicit CreateETLObjectTypeAttribute(std::string a_etlType) : ObjectType(std::move(a_etlType)) {}
  std::string ObjectType;
};

class ETLVersionAttribute final : public Mark {
  QORV_TYPE(ETLVersionAttribute, Mark)
 public:
  explicit ETLVersionAttribute(uint32_t a_version) : m_version(a_version) {}
  uint32_t m_version = 1;
};

class ETLCustomIDAttribute final : public Mark {
  QORV_TYPE(ETLCustomIDAttribute, Mark)
};

// An interface for managers that provide objects to export.
class IETLGenerator {
  QORV_INTERFACE(IETLGenerator)
  virtual ~IETLGenerator() = default;
  virtual std::vector<Ref<Object>> GetETLObjects() = 0;
};

}  // namespace qorv
