// Stores objects as a JSON document, for authored assets ending in ".json". This format differs from the JSON of
// messages and records (SerializerBridge.h): every object has its class name in "_Type", simple values are texts, and
// the fields are those of the other list formats.
//
//   {"Objects": {"_Type": "class LMList", "items": [{"_Type": "class LMEntry", "ap": "...", "nm": "..."}]}}
#pragma once

#include "foundation/json/Json.h"
#include "serialization/formats/Serializer.h"

namespace qorv {

class SerializerJSON : public Serializer {
 public:
  std::string GetData() const override { return GetJSON(); }
  void SetData(std::string a_data) override;
  void Save(const Value& a_object) override;
  Value Load() override;

  std::string GetJSON() const { return m_JSON.IsNull() ? "" : m_JSON.ToText(JsonLayout::Indented); }
  void ParseJSON(std::string a_text);  // throws JsonError if the text is not a JSON object
  // Read and write the document in a file, without indentation.
  void LoadJSON(const std::string& a_fileName);
  void SaveJSON(const std::string& a_fileName) const;

  // Convert a single object without the document around it.
  static Value LoadJObject(const Json& a_object);
  static Json SaveJObject(const Value& a_object);

 private:
  Json SaveObject(const Value& a_object);
  // Returns a JSON null if there is nothing to write.
  Json SaveProperty(const PropertyType& a_declared, const Value& a_value);
  Value LoadObject(const Json& a_token, Object* a_place);
  Value LoadProperty(const Json& a_token, const PropertyType& a_declared, Object* a_place);
  Value LoadList(const Json& a_token, const PropertyType& a_declared, Object* a_place);

  Json m_JSON;
  int m_depth = 0;
};

}  // namespace qorv
