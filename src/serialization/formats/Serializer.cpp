/*
 * Turns whole documents into objects and back by format name, and gives the format classes their
 * shared steps for creating objects, accessing fields and resolving references. The static Load
 * and Save make a fresh format instance for one call and turn its exceptions into empty results;
 * LoadFile and SaveFile add the path and the file access. While loading, a format creates an
 * object with MakeObject and stores values with SetProperty, using GetPlace first for a member
 * that must be filled in place.
 */
#include "serialization/formats/Serializer.h"

#include <memory>

#include "engine/content/Asset.h"
#include "engine/content/TreePath.h"
#include "engine/scene/SceneObject.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Letters.h"
#include "foundation/text/Numbers.h"
#include "serialization/formats/PropertyType.h"
#include "serialization/formats/SerializerArray.h"
#include "serialization/formats/SerializerError.h"
#include "serialization/formats/SerializerXML.h"
#include "serialization/ports/AssetPort.h"

namespace qorv {
namespace {

// Ignores case, so "xml" and "XML" give the same format. Another name, "JSON" included, gives
// null, which Load reports as an empty Value and Save as nullopt.
std::unique_ptr<Serializer> MakeFormat(std::string_view a_dataFormat) {
  const std::string format = ToUpper(a_dataFormat);
  if (format == "XML") return std::make_unique<SerializerXML>();
  if (format == "SAR") return std::make_unique<SerializerArray>();
  return nullptr;
}

std::string PathOf(const std::string& a_fileName, const std::string& a_dataFormat) {
  return Files::Join(Folders::Files(), a_fileName + "." + a_dataFormat);
}

// Searches depth first: the object itself, then each active child and its descendants before the
// next child. The object that the search starts from is not tested for being active.
Component* FindComponent(const SceneObject& a_object, const TypeInfo& a_type) {
  if (Component* found = a_object.Get(a_type)) return found;
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    const SceneObject& child = *a_object.Child(i);
    if (!child.Active()) continue;
    if (Component* found = FindComponent(child, a_type)) return found;
  }
  return nullptr;
}

// Returns the address of the object or structure.
void* AddressOf(Value& a_object) {
  return a_object.IsObject() ? a_object.GetObject() : a_object.Data();
}

constexpr int c_maxDepth = 256;

}  // namespace

LogSubSystem& Serializer::SubSys = LogSubSystem::Create("Serializer", LogLevel::All);

Serializer::Nesting::Nesting(int& a_depth) : m_depth(a_depth) {
  // The check comes before the increment, so a constructor that throws leaves the count as it was;
  // the destructor does not run then. Depths 0 to 255 pass, so 256 guards can be open at once and
  // the next one throws.
  if (m_depth >= c_maxDepth) throw SerializerError("Nested too deeply");
  ++m_depth;
}

void Serializer::SetGameObject(SceneObject* a_gameObject) {
  m_gameObject = a_gameObject;
}

Value Serializer::Load(std::string a_data, std::string_view a_dataFormat) {
  const std::unique_ptr<Serializer> form = MakeFormat(a_dataFormat);
  if (!form || a_data.empty()) return {};
  try {
    form->SetData(std::move(a_data));
    return form->Load();
  } catch (const std::exception&) {
    return {};
  }
}

std::optional<std::string> Serializer::Save(const Value& a_object, std::string_view a_dataFormat) {
  try {
    const std::unique_ptr<Serializer> form = MakeFormat(a_dataFormat);
    if (!form) return std::nullopt;
    form->Save(a_object);
    return form->GetData();
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

Value Serializer::LoadFile(const std::string& a_fileName, const std::string& a_dataFormat) {
  try {
    return Load(Files::Read(PathOf(a_fileName, a_dataFormat)), a_dataFormat);
  } catch (const std::exception&) {
    return {};
  }
}

bool Serializer::SaveFile(const std::string& a_fileName, const Value& a_object, const std::string& a_dataFormat) {
  // The text is complete before the file is touched, so an object that cannot be saved leaves an
  // existing file as it was.
  const std::optional<std::string> data = Save(a_object, a_dataFormat);
  if (!data) return false;
  try {
    Files::Replace(PathOf(a_fileName, a_dataFormat), *data);
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

Value Serializer::MakeObject(const TypeInfo& a_type, SceneObject* a_owner) {
  if (!a_type.IsClass()) return MakeEmpty(a_type);
  if (a_type.Is(Component::StaticType())) {
    if (!a_owner) throw SerializerError("There is no scene object to add a new " + a_type.FullName() + " to.");
    Component* existing = FindComponent(*a_owner, a_type);
    return existing ? existing : a_owner->Add(a_type);
  }
  if (a_type.Is(DataAsset::StaticType())) return DataAsset::Create(a_type);
  Ref<Object> object = a_type.Create();
  if (!object) throw SerializerError("No default constructor: " + a_type.FullName());
  return object;
}

void Serializer::InvokeObjectFunction(const Value& a_object, std::string_view a_name) {
  // An empty Value is an error, but a structure is skipped silently, as is an object without the
  // method, so a class defines just the hooks it needs.
  if (a_object.IsNone()) throw SerializerError("NULL object");
  if (!a_object.IsObject()) return;
  if (const MethodInfo* method = a_object.Type().FindMethod(a_name, {})) method->Call(a_object.GetObject());
}

int Serializer::GetEngineObjectID(const EngineObject* a_object) {
  if (!a_object || a_object->Destroyed()) return 0;
  const int id = AssetPort::Get().GetTIDFromObject(*a_object);
  return id != 0 ? id : AssetPort::Get().FindIDByObjectName(a_object->Name());
}

Value Serializer::GetProperty(const FieldInfo& a_field, const Value& a_object) {
  return a_field.Get(AddressOf(const_cast<Value&>(a_object)));
}

void Serializer::SetProperty(const FieldInfo& a_field, Value& a_object, const Value& a_value) {
  const TypeInfo& type = a_field.Stored();
  // A reference takes an empty value as it is, and other fields that are not classes get MakeEmpty
  // of their type. An object held by value cannot be replaced, so it accepts an empty value, which
  // leaves it alone, or the very object that GetPlace returned, already filled by the caller. A
  // different object throws.
  const bool isEmptied = a_value.IsNone() && type.Kind() != TypeKind::Reference;
  const bool isDone = type.IsClass() ? isEmptied || a_value.GetObject() == GetPlace(a_field, a_object)
                                     : a_field.Set(AddressOf(a_object), isEmptied ? MakeEmpty(type) : a_value);
  if (!isDone) {
    throw SerializerError("A " + a_value.Type().FullName() + " cannot be converted to a " + type.FullName());
  }
}

Object* Serializer::GetPlace(const FieldInfo& a_field, Value& a_object) {
  return a_field.Stored().IsClass() ? static_cast<Object*>(a_field.Address(AddressOf(a_object))) : nullptr;
}

std::string Serializer::WriteReference(const Value& a_asset) {
  const int id = GetEngineObjectID(a_asset.GetObject<EngineObject>());
  return id == 0 ? "" : std::string(TID_PREFIX) + ToText(id);
}

Value Serializer::ReadReference(std::string_view a_text) {
  // The prefix is optional: "TID:42" and "42" both give id 42. The text "0", which SerializerArray
  // writes for an asset without an id, gives an empty Value, as does a text that is not a number.
  if (a_text.starts_with(TID_PREFIX)) a_text.remove_prefix(TID_PREFIX.size());
  int32_t id;
  if (!TryParse(a_text, id) || id == 0) return {};
  return AssetPort::Get().LoadAsset(id);
}

std::string Serializer::GetTransformName(const Value& a_transform) {
  const auto* object = a_transform.GetObject<EngineObject>();
  return object ? object->Name() : "";
}

Value Serializer::FindTransform(SceneObject* a_owner, const PropertyType& a_type, std::string_view a_name) {
  SceneObject* found = a_owner ? TreePath::FindNamed(*a_owner, a_name) : nullptr;
  // The scene object itself is the result unless the declared type is a component. In that case
  // the name finds the object, and the type selects the component on it.
  if (!found || !a_type.type->Is(Component::StaticType())) return found;
  return found->Get(*a_type.type);
}

}  // namespace qorv
