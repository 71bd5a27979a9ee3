// Scene objects, components and assets inside JSON records are written as "TID:" and their template id. A data asset
// that is no template has no id to be found by and is written in full.
#pragma once

#include "foundation/json/JsonMarks.h"

namespace qorv {

class TemplateIDConverter : public JsonConverter {
 public:
  bool Converts(const TypeInfo& a_type) const override;
  Json Write(const Value& a_value) const override;
  Value Read(const Json& a_json, const TypeInfo& a_type) const override;
};

}  // namespace qorv
