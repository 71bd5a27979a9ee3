#include "serialization/formats/SerializerXML.h"

#include "engine/scene/SceneObject.h"
#include "foundation/files/Files.h"
#include "serialization/formats/PropertyList.h"
#include "serialization/formats/PropertyText.h"
#include "serialization/formats/PropertyType.h"
#include "serialization/formats/SerializedTypes.h"
#include "serialization/formats/SerializerError.h"
#include "serialization/ports/SecureFilePort.h"

namespace qorv {
void SerializerXML::SetData(std::string a_data) {
  ParseXML(SecureFilePort::Decode(std::move(a_data)));
}

void SerializerXML::ParseXML(std::string_view a_text) {
  if (const std::string fault = m_XML.Read(a_text); !fault.empty()) throw SerializerError(fault);
}

void SerializerXML::LoadXML(const std::string& a_fileName) {
  ParseXML(Files::Read(a_fileName));
}
void SerializerXML::SaveXML(const std::string& a_fileName) const {
  Files::Replace(a_fileName, GetXML());
}

void SerializerXML::Save(const Value& a_object) {
  if (a_object.IsNone()) throw SerializerError("null object");
  m_XML.Clear();
  SaveObject(m_XML.Root().AddElement("Objects"), a_object);
}

void SerializerXML::SaveObject(XmlNode a_parent, const Value& a_object) {
  if (a_object.IsNone()) return;
  const Nesting nesting(m_depth);
  InvokeObjectFunction(a_object, "OnPreSave");
  const PropertyList& properties = PropertyList::GetOrCreate(a_object.Type());
  XmlNode element = a_parent.AddElement("Class");
  element.SetAttribute("Name", properties.Name());
  for (const FieldInfo* field : properties.Fields()) {
    SaveProperty(element, field->Name(), PropertyType(*field), GetProperty(*field, a_object));
  }
  InvokeObjectFunction(a_object, "OnPostSave");
}

void SerializerXML::SaveProperty(XmlNode a_parent, const std::string& a_name, const PropertyType& a_declared,
                                 const Value& a_value) {
  if (IsList(a_value)) {
    for (const Value& item : ItemsOf(a_value)) {
      if (!item.IsNone()) SaveProperty(a_parent, a_name, a_declared.Of(item), item);
    }
    return;
  }
  switch (a_declared.Form()) {
    case PropertyForm::Array:
      return;
    case PropertyForm::Transform:
      if (!a_value.IsNone()) a_parent.AddElement(a_name).AddText(GetTransformName(a_value));
      return;
    case PropertyForm::Asset:
      if (const std::string reference = WriteReference(a_value); !reference.empty()) {
        a_parent.AddElement(a_name).AddText(reference);
      }
      return;
    case PropertyForm::Text:
      a_parent.AddElement(a_name).AddText(CastPropertyToString(a_value));
      return;
    case PropertyForm::Class:
      SaveObject(a_parent.AddElement(a_name), a_value);
      return;
    default:
      break;
  }
  throw SerializerError("SerializerXML -- SaveProperty() - Unsupported type:" + a_declared.type->Name());
}

Value SerializerXML::Load() {
  if (!m_XML.Root().FirstChild()) throw SerializerError("No document.");
  const XmlNode objects = m_XML.Root().Child("Objects");
  return objects ? LoadObject(objects, nullptr) : Value();
}

Value SerializerXML::LoadObject(XmlNode a_element, Object* a_place) {
  const XmlNode element = a_element.Child("Class");
  if (!element) return {};
  const std::optional<std::string_view> name = element.Attribute("Name");
  if (!name) throw SerializerError("A Class element without a Name.");
  const TypeInfo* type = SerializedTypes::GetTypeFromName(*name);
  if (!type) return {};

  const Nesting nesting(m_depth);
  Value object = a_place && &a_place->Type() == type ? Value(a_place) : MakeObject(*type, m_gameObject.Get());
  if (object.IsNone()) return {};
  InvokeObjectFunction(object, "OnPreLoad");
  const PropertyList& properties = PropertyList::GetOrCreate(*type);
  for (XmlNode node = element.FirstChild(); node;) {
    if (const FieldInfo* field = properties.GetFieldInfo(node.Name())) {
      SetProperty(*field, object, LoadProperty(node, PropertyType(*field), GetPlace(*field, object)));
    } else {
      node = node.Next();
    }
  }
  InvokeObjectFunction(object, "OnPostLoad");
  return object;
}

Value SerializerXML::LoadProperty(XmlNode& a_node, const PropertyType& a_declared, Object* a_place) {
  if (!a_declared.IsList()) {
    const XmlNode node = a_node;
    a_node = a_node.Next();
    return LoadValue(node, a_declared, a_place);
  }
  const bool isArray = a_declared.Form() == PropertyForm::Array;
  ListMaker list(*a_declared.type, a_place);
  const std::string_view name = a_node.Name();
  while (a_node && a_node.Name() == name) {
    const Value item = LoadProperty(a_node, a_declared.Item(), nullptr);
    if (isArray || !item.IsNone()) list.Add(item);
  }
  return list.Take();
}

Value SerializerXML::LoadValue(XmlNode a_node, const PropertyType& a_declared, Object* a_place) {
  switch (a_declared.Form()) {
    case PropertyForm::Transform:
      return FindTransform(m_gameObject.Get(), a_declared, a_node.InnerText());
    case PropertyForm::Asset:
      return ReadReference(a_node.InnerText());
    case PropertyForm::Text:
      return CastPropertyToType(*a_declared.type, a_node.InnerText());
    case PropertyForm::Class:
      return LoadObject(a_node, a_place);
    default:
      break;
  }
  throw SerializerError("SerializerXML -- LoadProperty() - Unsupported type:" + a_declared.type->Name());
}

}  // namespace qorv
