// Turns object graphs whose classes are not known from their places into text and back: action batches, battle records,
// saved records, towns of other players, and the lists embedded in content. The text is JSON that names classes where
// needed, wrapped as {"Obj": ...}. The XML and line forms are reached from here too.
//
//   const std::string batch = SerializerBridge::ToJson(actions);
//   if (auto town = SerializerBridge::FromJson(reply).GetObject<TownData>()) ...
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/JsonRecords.h"
#include "foundation/types/Value.h"

namespace qorv {

class LogSubSystem;
class SceneObject;

enum class SerializerBridgeFormat { SERIALIZER_XML = 0, SERIALIZER_ARRAY = 1, JSON = 2 };
QORV_ENUM(SerializerBridgeFormat)

class SerializerBridge {
 public:
  static LogSubSystem& SubSys;

  // Compact for servers, indented for files that people read. Errors of the writer pass to the caller.
  static std::string ToJson(const Value& a_obj, JsonLayout a_format = JsonLayout::Compact);
  // None for whatever cannot be read.
  static Value FromJson(std::string a_jsonText);

  // XML or JSON, told apart by how the text begins; none for whatever cannot be read.
  static Value Load(const std::string& a_data);

  // Components among the objects are found and made on the owner. Errors pass to the caller.
  static std::string ToXML(const Value& a_obj, SceneObject* a_parent);
  static Value FromXML(std::string_view a_xmlText, SceneObject* a_listOwner);
  static std::vector<std::string> ToArray(const Value& a_obj);
  static Value FromArray(const std::vector<std::string>& a_arrayText, const TypeInfo& a_type, SceneObject* a_listOwner);

  // False only inside a content editor.
  static bool IsPlaying();

  static const Ref<JsonConverter>& TemplateIDConverter();
  static const JsonOptions& JsonSettings();
};

}  // namespace qorv
