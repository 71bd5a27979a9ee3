/*
 * Turns engine object references into JSON and back. Write picks the form from the object's actual
 * type, and Read recognizes it from the JSON and the declared type. Full records use the same
 * options in both directions.
 */
#include "serialization/json/TemplateIDConverter.h"

#include "engine/content/TemplateObject.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Value.h"
#include "serialization/formats/Serializer.h"
#include "serialization/json/SerializerBridge.h"
#include "serialization/ports/AssetPort.h"

namespace qorv {
namespace {

bool IsWrittenInFull(const TypeInfo& a_type) {
  return a_type.Is(DataAsset::StaticType()) && !a_type.Is(TemplateObject::StaticType());
}

// Changes a copy, so the shared settings keep their own tag mode.
JsonOptions TaggedEverywhere() {
  JsonOptions options = SerializerBridge::JsonSettings();
  options.tags = JsonTypeTags::Everywhere;
  return options;
}

}  // namespace

bool TemplateIDConverter::Converts(const TypeInfo& a_type) const {
  return a_type.IsClass() && a_type.Is(EngineObject::StaticType());
}

Json TemplateIDConverter::Write(const Value& a_value) const {
  const auto* object = a_value.GetObject<EngineObject>();
  if (object && IsWrittenInFull(object->Type())) return JsonRecords::WriteObject(*object, TaggedEverywhere());
  return std::string(Serializer::TID_PREFIX) + qorv::ToText(Serializer::GetEngineObjectID(object));
}

Value TemplateIDConverter::Read(const Json& a_json, const TypeInfo& a_type) const {
  if (a_json.IsNull()) return {};
  if (a_json.IsObject() && !a_type.Is(TemplateObject::StaticType())) {
    return JsonRecords::ReadObject(a_json, a_type, TaggedEverywhere());
  }
  // A record given for a template type also ends here, because templates are accepted only as an
  // id or null.
  if (!a_json.IsText()) throw JsonError("Ref value must be a string.");
  const std::string text = *a_json.AsText();
  int32_t id;
  // The prefix "TID:" has four characters, so "TID:12" loads asset 12, and "TID:0" is a null
  // reference.
  if (!text.starts_with(Serializer::TID_PREFIX) || !TryParse(std::string_view(text).substr(4), id)) {
    throw JsonError("Malformed TID string");
  }
  return id == 0 ? nullptr : AssetPort::Get().LoadAsset(id);
}

}  // namespace qorv
