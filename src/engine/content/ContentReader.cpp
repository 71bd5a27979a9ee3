#include "engine/content/ContentReader.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "engine/animation/Curve.h"
#include "engine/content/Asset.h"
#include "engine/content/AssetTable.h"
#include "engine/content/BoundEvent.h"
#include "engine/content/Content.h"
#include "engine/content/FileForm.h"
#include "engine/content/SerializedItems.h"
#include "engine/content/TemplateObject.h"
#include "engine/content/TreePath.h"
#include "engine/content/ValueFile.h"
#include "foundation/json/Json.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/math/FixedValue.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/ObjectFields.h"
#include "foundation/types/Scratch.h"
#include "foundation/types/Types.h"

namespace qorv {

namespace {

std::string Show(const Json& a_json) {
  std::string text = a_json.ToText();
  size_t length = 60;
  if (text.size() <= length) return text;
  while ((text[length] & 0xC0) == 0x80) --length;  // do not cut within a UTF-8 character
  return text.substr(0, length) + "...";
}

[[noreturn]] void ThrowMismatch(const Json& a_json, const TypeInfo& a_type) {
  throw ContentError(fmt::format("{} is not of type {}", Show(a_json), a_type.Name()));
}

Value ReadNumber(const Json& a_json) {
  switch (a_json.GetKind()) {
    case Json::Kind::Integer:
      return *a_json.AsInt64();
    case Json::Kind::Double:
      return *a_json.AsNumber();
    default:
      return {};
  }
}

// Checks that the method exists. Without an authored argument, a method may take the argument of the event or none.
void CheckCall(const BoundCall& a_call, const TypeInfo& a_event) {
  if (!a_call.on) throw ContentError(fmt::format("the call of {} has no \"on\"", a_call.call));
  const TypeInfo& type = a_call.on->Type();
  const bool isPassedOn = a_call.with.IsNone() && &a_event != &TypeOf<BoundEvent<>>();
  const std::span<const Value> arguments(&a_call.with, a_call.with.IsNone() ? 0 : 1);
  const MethodInfo* method = isPassedOn ? type.FindMethod(a_call.call) : type.FindMethod(a_call.call, arguments);
  if (!method) throw ContentError(fmt::format("{} has no method {}", type.Name(), a_call.call));
}

void CheckKeys(const Curve& a_curve) {
  if (!std::ranges::is_sorted(a_curve.keys, {}, &CurveKey::time)) throw ContentError("the keys are not sorted by time");
}

}  // namespace

void ThrowAt(std::string_view a_place, const std::exception& a_error) {
  const auto* inner = dynamic_cast<const ContentError*>(&a_error);
  if (!inner || inner->place.empty()) throw ContentError(std::string(a_place), a_error.what());
  const bool isDeeper = inner->place.starts_with('.') || inner->place.starts_with('[');
  throw ContentError(fmt::format("{}{}{}", a_place, isDeeper ? "" : ": ", inner->place), inner->fault);
}

// Finds a class by its short name. If several classes share the name, only one of them may derive from a_base.
static const TypeInfo* FindAmong(const std::string& a_name, const TypeInfo& a_base) {
  static std::map<std::pair<const TypeInfo*, std::string>, const TypeInfo*> s_known;
  const auto [known, isNew] = s_known.try_emplace({&a_base, a_name});
  if (isNew) {
    std::vector<const TypeInfo*> found = Types::Derived(a_base);
    std::erase_if(found, [&](const TypeInfo* a_type) { return a_type->Name() != a_name; });
    if (found.size() == 1) known->second = found.front();
  }
  return known->second;
}

const TypeInfo& FindClass(const Json& a_name, const TypeInfo& a_base) {
  const std::string name = a_name.IsText() ? a_name.AsText().value_or("") : "";
  const TypeInfo* type = Types::Find(name);
  if (!type) type = FindAmong(name, a_base);
  if (!type) throw ContentError(fmt::format("there is no class {}", Show(a_name)));
  if (!type->Fits(a_base)) throw ContentError(fmt::format("{} is not of type {}", type->Name(), a_base.Name()));
  if (!type->CanCreate()) throw ContentError(fmt::format("{} cannot be created", type->Name()));
  return *type;
}

Ref<EngineObject> ReadAssetFile(const ContentFile& a_file, const TypeInfo& a_class) {
  const Json json = ContentReader::Parse(a_file);
  const Json* type = json.Find("type");
  const Ref<EngineObject> asset = As<EngineObject>((type ? FindClass(*type, a_class) : a_class).Create());
  if (!asset) throw ContentError("there is no \"type\"");
  AssetTable::RegisterLoading(*asset);
  ContentReader reader;
  reader.ReadFields(json, *asset, {"type", "id"});
  const Json* id = json.Find("id");
  if (id && asset->Type().Implements(ITemplate::StaticType()))
    reader.ReadFields(Json::Object({{"m_tid", *id}}), *asset);
  reader.Finish();
  return asset;
}

Json ContentReader::Parse(const ContentFile& a_file) {
  return Json::Parse(a_file.bytes);
}

void ContentReader::Finish() {
  for (const Ref<Object>& object : std::exchange(m_filled, {})) {
    AtPlace(object->Type().Name(), [&] { ObjectFields::Of(*object).CallAfterDeserialize(*object); });
  }
}

void ContentReader::ReadFields(const Json& a_json, Object& a_object, std::initializer_list<std::string_view> a_others) {
  ReadFields(a_json, a_object.Type(), &a_object, a_others);
  AddFilled(a_object);
}

void ContentReader::AddFilled(Object& a_object) {
  const bool isKnown = !m_filled.empty() && m_filled.back() == &a_object;
  if (ObjectFields::Of(a_object).HasHooks() && !isKnown) m_filled.push_back(&a_object);
}

void ContentReader::ReadFields(const Json& a_json, const TypeInfo& a_type, void* a_address,
                               std::initializer_list<std::string_view> a_others) {
  if (!a_json.IsObject()) ThrowMismatch(a_json, a_type);
  for (const auto& [name, value] : a_json.Members()) {
    if (std::ranges::find(a_others, name) != a_others.end()) continue;
    AtPlace("." + name, [&, &name = name, &value = value] {
      const FieldInfo* field = a_type.FindField(name);
      if (!field || field->IsReadOnly()) throw ContentError(a_type.Name() + " has no such field");
      ReadField(value, *field, a_address);
    });
  }
}

void ContentReader::ReadField(const Json& a_json, const FieldInfo& a_field, void* a_object) {
  const TypeInfo& type = a_field.Stored();
  if (void* place = a_field.Address(a_object)) {
    Read(a_json, type, place, a_field.IsByName());
    a_field.NotifyWritten(a_object);
  } else {
    Scratch value(type);
    Read(a_json, type, value.Get(), a_field.IsByName());
    if (!a_field.Set(a_object, Value(type, value.Get()))) ThrowMismatch(a_json, type);
  }
}

void ContentReader::ReadAt(const Json& a_json, const TreePath::Field& a_field) {
  ReadInside(a_json, a_field.steps, a_field.object);
  AddFilled(*a_field.object);
}

void ContentReader::ReadInside(const Json& a_json, std::span<const FieldInfo* const> a_steps, void* a_object) {
  const FieldInfo& field = *a_steps.front();
  if (a_steps.size() == 1) return ReadField(a_json, field, a_object);
  if (void* place = field.Address(a_object)) {
    ReadInside(a_json, a_steps.subspan(1), place);
    field.NotifyWritten(a_object);
  } else {
    Value value = field.Get(a_object);
    ReadInside(a_json, a_steps.subspan(1), value.Data());
    field.Set(a_object, value);
  }
}

// Reads the value from the `.curve` or `.gradient` file that a_json refers to as "@address". Returns false if a_json is
// not such a reference.
static bool ReadValueFile(const Json& a_json, const TypeInfo& a_type, void* a_address) {
  const std::string text = a_json.IsText() ? a_json.AsText().value_or("") : "";
  if (!text.starts_with('@')) return false;
  const Ref<ValueFile> file =
      As<ValueFile>(Content::Resolve(ValueFile::StaticType(), std::string_view(text).substr(1)));
  if (!file || !file->value.StoreTo(a_type, a_address)) ThrowMismatch(a_json, a_type);
  return true;
}

void ContentReader::Read(const Json& a_json, const TypeInfo& a_type, void* a_address, bool a_byName) {
  switch (a_type.Kind()) {
    case TypeKind::Bool:
      if (a_json.GetKind() != Json::Kind::Bool) ThrowMismatch(a_json, a_type);
      *static_cast<bool*>(a_address) = *a_json.AsBool();
      return;
    case TypeKind::Text:
      if (!a_json.IsText()) ThrowMismatch(a_json, a_type);
      *static_cast<std::string*>(a_address) = *a_json.AsText();
      return;
    case TypeKind::Date:
      if (!a_json.AsDate()) ThrowMismatch(a_json, a_type);
      *static_cast<DateTime*>(a_address) = *a_json.AsDate();
      return;
    case TypeKind::Decimal:
    case TypeKind::Span:
    case TypeKind::Char:
      if (!a_json.AsText() || !Value(*a_json.AsText()).StoreTo(a_type, a_address)) ThrowMismatch(a_json, a_type);
      return;
    case TypeKind::Optional:
      if (a_json.IsNull()) return a_type.Optional().reset(a_address);
      return Read(a_json, a_type.Element(), a_type.Optional().emplace(a_address), a_byName);
    case TypeKind::Reference:
      if (!a_type.Reference().set(a_address, ReadReference(a_json, a_type.Element(), a_byName).Get())) {
        ThrowMismatch(a_json, a_type.Element());
      }
      return;
    case TypeKind::Any:
      *static_cast<Value*>(a_address) = ReadAny(a_json);
      return;
    case TypeKind::Enumeration:
      return ReadEnumeration(a_json, a_type, a_address);
    case TypeKind::List:
      return ReadList(a_json, a_type, a_address, a_byName);
    case TypeKind::Map:
      return ReadMap(a_json, a_type, a_address, a_byName);
    case TypeKind::Structure:
      return ReadStructure(a_json, a_type, a_address);
    case TypeKind::Class:
      if (auto* items = a_json.IsArray() ? dynamic_cast<SerializedItems*>(static_cast<Object*>(a_address)) : nullptr) {
        return ReadItems(a_json, *items);
      }
      // OnAfterDeserialize is called for the object that contains it.
      return ReadFields(a_json, a_type, a_address, {"type"});
    default:
      if (!a_type.IsNumber() || !ReadNumber(a_json).StoreTo(a_type, a_address)) ThrowMismatch(a_json, a_type);
  }
}

void ContentReader::ReadStructure(const Json& a_json, const TypeInfo& a_type, void* a_address) {
  if (ReadValueFile(a_json, a_type, a_address)) return;
  if (&a_type == &TypeOf<FixedValue>() && a_json.GetKind() != Json::Kind::Text) {
    float number;
    if (!ReadNumber(a_json).StoreTo(TypeOf<float>(), &number)) ThrowMismatch(a_json, a_type);
    *static_cast<FixedValue*>(a_address) = FixedValue(number);
    return;
  }
  const std::vector<const FieldInfo*>& fields = a_type.AllFields();
  if (a_json.IsObject()) {
    ReadFields(a_json, a_type, a_address);
  } else if (const JsonConverter* form = a_json.IsText() ? a_type.FindMark<JsonConverter>() : nullptr) {
    if (!form->Read(a_json, a_type).StoreTo(a_type, a_address)) ThrowMismatch(a_json, a_type);
  } else if (a_json.IsText() && a_type.Values().fromText) {
    if (!a_type.Values().fromText(a_address, *a_json.AsText())) ThrowMismatch(a_json, a_type);
  } else if (fields.size() == 1) {
    ReadField(a_json, *fields.front(), a_address);
  } else {
    if (!a_json.IsArray() || a_json.Items().size() > fields.size()) ThrowMismatch(a_json, a_type);
    for (size_t i = 0; i < a_json.Items().size(); ++i) {
      AtPlace("." + fields[i]->Name(), [&] { ReadField(a_json[i], *fields[i], a_address); });
    }
  }
}

void ContentReader::ReadEnumeration(const Json& a_json, const TypeInfo& a_type, void* a_address) {
  int64_t value = 0;
  if (a_json.GetKind() == Json::Kind::Integer) {
    value = *a_json.AsInt64();
  } else {
    const std::span<const Json> names = a_json.IsArray() ? a_json.Items() : std::span(&a_json, 1);
    for (const Json& name : names) {
      const EnumMember* member = name.IsText() ? a_type.FindMember(*name.AsText()) : nullptr;
      if (!member) ThrowMismatch(name, a_type);
      value |= member->value;
    }
  }
  if (!Value(value).StoreTo(a_type.Underlying(), a_address)) ThrowMismatch(a_json, a_type);
}

void ContentReader::ReadList(const Json& a_json, const TypeInfo& a_type, void* a_address, bool a_byName) {
  if (ReadValueFile(a_json, a_type, a_address)) return;
  if (!a_json.IsArray()) ThrowMismatch(a_json, a_type);
  const ListOperations& list = a_type.List();
  const std::span<const Json> items = a_json.Items();
  if (list.append) {
    list.clear(a_address);
  } else if (items.size() > list.count(a_address)) {
    throw ContentError(fmt::format("more than {} elements", list.count(a_address)));
  }
  for (size_t i = 0; i < items.size(); ++i) {
    void* place = list.append ? list.append(a_address) : list.at(a_address, i);
    AtPlace(i, [&] {
      Read(items[i], a_type.Element(), place, a_byName);
      if (&a_type.Element() == &TypeOf<BoundCall>()) CheckCall(*static_cast<const BoundCall*>(place), a_type);
    });
  }
  if (&a_type == &TypeOf<Curve>()) CheckKeys(*static_cast<const Curve*>(a_address));
}

void ContentReader::ReadItems(const Json& a_json, SerializedItems& a_items) {
  const TypeInfo& type = a_items.GetListType() ? *a_items.GetListType() : TypeOf<Value>();
  const bool isReference = type.IsClass() || type.Kind() == TypeKind::Interface;
  a_items.Clear();
  for (size_t i = 0; i < a_json.Items().size(); ++i) {
    AtPlace(i, [&] {
      if (isReference) {
        a_items.Add(ReadReference(a_json[i], type, false));
      } else {
        Scratch item(type);
        Read(a_json[i], type, item.Get());
        a_items.Add(Value(type, item.Get()));
      }
    });
  }
}

void ContentReader::ReadMap(const Json& a_json, const TypeInfo& a_type, void* a_address, bool a_byName) {
  if (!a_json.IsObject()) ThrowMismatch(a_json, a_type);
  a_type.Map().clear(a_address);
  for (const auto& [name, value] : a_json.Members()) {
    AtPlace("." + name, [&, &name = name, &value = value] {
      Scratch key(a_type.Key());
      const Json text(name);
      Read(a_type.Key().IsInteger() && text.AsInt64() ? Json(*text.AsInt64()) : text, a_type.Key(), key.Get());
      Read(value, a_type.Element(), a_type.Map().at(a_address, key.Get()), a_byName);
    });
  }
}

Value ContentReader::ReadAny(const Json& a_json) {
  switch (a_json.GetKind()) {
    case Json::Kind::Null:
      return {};
    case Json::Kind::Bool:
      return *a_json.AsBool();
    case Json::Kind::Integer:
      if (std::in_range<int32_t>(*a_json.AsInt64())) return static_cast<int32_t>(*a_json.AsInt64());
      return *a_json.AsInt64();
    case Json::Kind::Double:
      return static_cast<float>(*a_json.AsNumber());
    case Json::Kind::Text:
      return *a_json.AsText();
    default:
      return ReadRecord(a_json, Object::StaticType());
  }
}

Ref<Object> ContentReader::ReadReference(const Json& a_json, const TypeInfo& a_class, bool a_byName) {
  if (a_json.IsNull()) return nullptr;
  if (!a_json.IsText()) return ReadRecord(a_json, a_class);
  const std::string text = a_json.AsText().value_or("");
  Ref<Object> found;
  if (text.starts_with('@')) {
    found = Content::Resolve(a_class, std::string_view(text).substr(1));
  } else if (m_tree) {
    found = a_byName && !text.starts_with('#') ? TreePath::FindNamed(*m_tree, text)
                                               : TreePath::Find(*m_tree, text, a_class);
  }
  if (!found) throw ContentError(fmt::format("there is no {} {}", a_class.Name(), Show(a_json)));
  return found;
}

Ref<Object> ContentReader::ReadRecord(const Json& a_json, const TypeInfo& a_class) {
  if (a_json.IsArray() && a_class.Is(SerializedItems::StaticType()) && a_class.CanCreate()) {
    Ref<Object> items = a_class.Create();
    ReadItems(a_json, static_cast<SerializedItems&>(*items));
    return items;
  }
  // Only data assets can be written inline. Other assets need files of their own.
  const bool isRecord = !a_class.Is(EngineObject::StaticType()) || a_class.Is(DataAsset::StaticType());
  if (!a_json.IsObject() || !isRecord) ThrowMismatch(a_json, a_class);
  const Json* name = a_json.Find("type");
  Ref<Object> record = FindClass(name ? *name : Json(a_class.FullName()), a_class).Create();
  ReadFields(a_json, *record, {"type"});
  return record;
}

}  // namespace qorv
