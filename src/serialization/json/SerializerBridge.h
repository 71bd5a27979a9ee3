// Converts object graphs of unknown type to text and back: action batches, battle records, saved records, towns of
// other players, and lists embedded in content. The text is JSON of the form {"Obj": ...}, with class names where
// needed. Also provides access to the XML and line formats.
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

  // Use the compact layout for servers and the indented one for files that people read. Exceptions reach the caller.
  static std::string ToJson(const Value& a_obj, JsonLayout a_format = JsonLayout::Compact);
  // Returns an empty Value if the text cannot be read.
  static Value FromJson(std::string a_jsonText);

  // Reads XML or JSON, depending on how the text begins. Returns an empty Value if it cannot be read.
  static Value Load(const std::string& a_data);

  // FromXML and FromArray find or create components on a_listOwner. Exceptions reach the caller.
  static std::string ToXML(const Value& a_obj, SceneObject* a_parent);
  static Value FromXML(std::string_view a_xmlText, SceneObject* a_listOwner);
  static std::vector<std::string> ToArray(const Value& a_obj);
  static Value FromArray(const std::vector<std::string>& a_arrayText, const TypeInfo& a_type, SceneObject* a_listOwner);

  // False only in a content editor.
  static bool IsPlaying();

  static const Ref<JsonConverter>& TemplateIDConverter();
  static const JsonOptions& JsonSettings();
};

}  // namespace qorv
