// Writes references to scene objects, components and assets in JSON records as "TID:" and their template id. Data
// assets that are not templates have no id, so they are written in full.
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
