/*
 * Converts objects to a JSON tree and back, using the field lists of PropertyList. A document
 * holds its root in the member "Objects", and each object names its class in "_Type"; LoadJObject
 * and SaveJObject work on the bare object without that wrapper. SaveObject and SaveProperty call
 * each other down the graph, as LoadObject, LoadProperty and LoadList do on the way back. The tree
 * stays in m_JSON between SetData, LoadJSON or Save and the later SaveJSON or Load.
 */
#include "serialization/formats/SerializerJSON.h"

#include <fmt/format.h>

#include "engine/scene/SceneObject.h"
#include "foundation/files/Files.h"
#include "serialization/formats/PropertyList.h"
#include "serialization/formats/PropertyText.h"
#include "serialization/formats/PropertyType.h"
#include "serialization/formats/SerializedTypes.h"
#include "serialization/formats/SerializerError.h"
#include "serialization/ports/SecureFilePort.h"

namespace qorv {
namespace {

constexpr const char* c_typeName = "_Type";

// Returns the text of a simple value. Numbers and bools are converted.
std::string TextOf(const Json& a_token, const PropertyType& a_declared) {
  if (a_token.IsArray() || a_token.IsObject()) {
    throw SerializerError("SerializerJSON -- Expected Value type for type:" + a_declared.type->Name());
  }
  return a_token.AsText().value_or("");
}

}  // namespace

void SerializerJSON::SetData(std::string a_data) {
  ParseJSON(SecureFilePort::Decode(std::move(a_data)));
}

void SerializerJSON::ParseJSON(std::string a_text) {
  Json json = Json::Parse(std::move(a_text));
  // The check precedes the assignment, so a text that is not an object throws and leaves the
  // earlier document in place.
  if (!json.IsObject()) throw JsonError("The document is not a JSON object");
  m_JSON = std::move(json);
}

void SerializerJSON::LoadJSON(const std::string& a_fileName) {
  // Parses the text of the file as it is, whereas SetData decodes its input first.
  ParseJSON(Files::Read(a_fileName));
}
void SerializerJSON::SaveJSON(const std::string& a_fileName) const {
  Files::Replace(a_fileName, m_JSON.ToText());
}

Value SerializerJSON::LoadJObject(const Json& a_object) {
  // The temporary instance has no game object, so a component in the data makes MakeObject throw,
  // and references stored by name load as empty.
  return SerializerJSON().LoadObject(a_object, nullptr);
}
Json SerializerJSON::SaveJObject(const Value& a_object) {
  return SerializerJSON().SaveObject(a_object);
}

void SerializerJSON::Save(const Value& a_object) {
  if (a_object.IsNone()) throw SerializerError("null object");
  const Nesting nesting(m_depth);
  m_JSON = Json::Object({{"Objects", SaveObject(a_object)}});
}

Json SerializerJSON::SaveObject(const Value& a_object) {
  const Nesting nesting(m_depth);
  // This call also rejects an empty Value, because it throws before the type is used. SaveJObject
  // has no check of its own.
  InvokeObjectFunction(a_object, "OnPreSave");
  const PropertyList& properties = PropertyList::GetOrCreate(a_object.Type());
  std::vector<JsonMember> members{{c_typeName, properties.Name()}};
  for (const FieldInfo* field : properties.Fields()) {
    Json value = SaveProperty(PropertyType(*field), GetProperty(*field, a_object));
    // An empty field or an asset without an id is left out. When the object is loaded, such a
    // field keeps the value it has after OnPreLoad.
    if (!value.IsNull()) members.push_back({field->Name(), std::move(value)});
  }
  InvokeObjectFunction(a_object, "OnPostSave");
  return Json::Object(std::move(members));
}

Json SerializerJSON::SaveProperty(const PropertyType& a_declared, const Value& a_value) {
  if (a_value.IsNone()) return {};
  if (IsList(a_value)) {
    const Nesting nesting(m_depth);
    std::vector<Json> items;
    for (const Value& item : ItemsOf(a_value)) {
      // Empty items are dropped from arrays as well as lists: a, null, c becomes [a, c].
      // SerializerArray keeps the gap in an array.
      if (Json written = SaveProperty(a_declared.Of(item), item); !written.IsNull())
        items.push_back(std::move(written));
    }
    return Json::Array(std::move(items));
  }
  switch (a_declared.Form()) {
    case PropertyForm::Transform:
      return GetTransformName(a_value);
    case PropertyForm::Asset: {
      const std::string reference = WriteReference(a_value);
      return reference.empty() ? Json() : Json(reference);
    }
    case PropertyForm::Text:
      return CastPropertyToString(a_value);
    case PropertyForm::Class:
      return SaveObject(a_value);
    default:
      break;
  }
  throw SerializerError("SerializerJSON -- SaveProperty() - Unsupported type:" + a_declared.type->Name());
}

Value SerializerJSON::Load() {
  const Json* objects = m_JSON.Find("Objects");
  // A bare object from SaveJObject has no such wrapper, and normally loads as an empty Value here;
  // LoadJObject reads it.
  return objects ? LoadObject(*objects, nullptr) : Value();
}

Value SerializerJSON::LoadObject(const Json& a_token, Object* a_place) {
  if (!a_token.IsObject()) throw SerializerError("Expected an object with a member \"_Type\".");
  const std::string name = a_token[c_typeName].AsText().value_or("");
  const TypeInfo* type = SerializedTypes::GetTypeFromName(name);
  // An unknown class is not an error. For a field, SetProperty then resets it, or keeps the
  // content of a member held by value.
  if (!type) return {};

  // A member held by value is reused only if the stored class is exactly its type; otherwise a
  // separate object is made, which SetProperty rejects for such a field.
  Value object = a_place && &a_place->Type() == type ? Value(a_place) : MakeObject(*type, m_gameObject.Get());
  if (object.IsNone()) return {};
  InvokeObjectFunction(object, "OnPreLoad");
  const PropertyList& properties = PropertyList::GetOrCreate(*type);
  for (const auto& [member, value] : a_token.Members()) {
    const FieldInfo* field = member == c_typeName ? nullptr : properties.GetFieldInfo(member);
    if (!field) continue;
    try {
      SetProperty(*field, object, LoadProperty(value, PropertyType(*field), GetPlace(*field, object)));
    } catch (const std::exception& error) {
      // Each level puts its own field in front, so the message shows the path from the root:
      // "Error loading field A::b: Error loading field C::d: ...".
      throw SerializerError(fmt::format("Error loading field {}::{}: {}", name, member, error.what()));
    }
  }
  InvokeObjectFunction(object, "OnPostLoad");
  return object;
}

Value SerializerJSON::LoadProperty(const Json& a_token, const PropertyType& a_declared, Object* a_place) {
  // Loading goes by the declared type, whereas SaveProperty recognizes a list by its value.
  if (a_declared.IsList()) return LoadList(a_token, a_declared, a_place);
  switch (a_declared.Form()) {
    case PropertyForm::Transform:
      // Without a game object the reference is empty and the field is reset, where SerializerArray
      // throws.
      return m_gameObject ? FindTransform(m_gameObject.Get(), a_declared, TextOf(a_token, a_declared)) : Value();
    case PropertyForm::Asset:
      return ReadReference(a_token.AsText().value_or(""));
    case PropertyForm::Text:
      return CastPropertyToType(*a_declared.type, TextOf(a_token, a_declared));
    case PropertyForm::Class:
      // Other programs write a structure without a text form as its class name only.
      if (a_declared.type->Kind() == TypeKind::Structure && !a_token.IsObject()) return {};
      return LoadObject(a_token, a_place);
    default:
      break;
  }
  throw SerializerError("SerializerJSON -- LoadProperty() - Unsupported type:" + a_declared.type->Name());
}

Value SerializerJSON::LoadList(const Json& a_token, const PropertyType& a_declared, Object* a_place) {
  if (!a_token.IsArray()) {
    throw SerializerError("SerializerJSON -- Expected ArrayList type for type:" + a_declared.type->Name());
  }
  ListMaker list(*a_declared.type, a_place);
  // Items have no existing object to fill, hence the null place. Each token leads to one Add, even
  // if its value is empty.
  for (const Json& item : a_token.Items()) list.Add(LoadProperty(item, a_declared.Item(), nullptr));
  return list.Take();
}

}  // namespace qorv
