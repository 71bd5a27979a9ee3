#include "serialization/json/SerializerBridge.h"

#include "engine/device/Device.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Utf16.h"
#include "foundation/types/Describe.h"
#include "serialization/formats/SerializerArray.h"
#include "serialization/formats/SerializerXML.h"
#include "serialization/json/TemplateIDConverter.h"

namespace qorv {
namespace {

struct TypeTaggedObject {
  QORV_STRUCT(TypeTaggedObject)
  Value Obj;
};

}  // namespace

QORV_DESCRIBE_STRUCT(TypeTaggedObject) {
  QORV_FIELDS(Obj);
}

QORV_DESCRIBE_ENUM(SerializerBridgeFormat) {
  QORV_MEMBERS(SerializerBridgeFormat, SERIALIZER_XML, SERIALIZER_ARRAY, JSON);
}

LogSubSystem& SerializerBridge::SubSys = LogSubSystem::Create("SerializaerBridge", LogLevel::All);

const Ref<JsonConverter>& SerializerBridge::TemplateIDConverter() {
  static const Ref<JsonConverter> converter = New<qorv::TemplateIDConverter>();
  return converter;
}

const JsonOptions& SerializerBridge::JsonSettings() {
  static const JsonOptions settings{.tags = JsonTypeTags::WhereNeeded, .converters = {TemplateIDConverter()}};
  return settings;
}

std::string SerializerBridge::ToJson(const Value& a_obj, JsonLayout a_format) {
  return qorv::ToJson(TypeTaggedObject{a_obj}, JsonSettings()).ToText(a_format);
}

Value SerializerBridge::FromJson(std::string a_jsonText) {
  try {
    return qorv::FromJson<TypeTaggedObject>(std::move(a_jsonText), JsonSettings()).Obj;
  } catch (const std::exception&) {
    return {};
  }
}

Value SerializerBridge::Load(const std::string& a_data) {
  if (Utf16Slice(a_data, 0, 128).find("<Objects>") != std::string_view::npos) {
    try {
      return FromXML(a_data, nullptr);
    } catch (const std::exception&) {
      return {};
    }
  }
  return a_data.starts_with('{') ? FromJson(a_data) : Value();
}

std::string SerializerBridge::ToXML(const Value& a_obj, SceneObject* a_parent) {
  SerializerXML xml;
  xml.SetGameObject(a_parent);
  xml.Save(a_obj);
  return xml.GetXML();
}

Value SerializerBridge::FromXML(std::string_view a_xmlText, SceneObject* a_listOwner) {
  SerializerXML xml;
  xml.ParseXML(a_xmlText);
  xml.SetGameObject(a_listOwner);
  return xml.Load();
}

std::vector<std::string> SerializerBridge::ToArray(const Value& a_obj) {
  std::vector<std::string> lines;
  SerializerArray::Save(a_obj, lines);
  return lines;
}

Value SerializerBridge::FromArray(const std::vector<std::string>& a_arrayText, const TypeInfo& a_type,
                                  SceneObject* a_listOwner) {
  return SerializerArray::Instantiate(a_listOwner, a_type, nullptr, a_arrayText);
}

bool SerializerBridge::IsPlaying() {
  return Device::Facts().playing;
}

}  // namespace qorv
