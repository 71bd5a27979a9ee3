/*
 * Holds an object together with its text, and creates the object from the text when it is first
 * needed. SetObject checks the class and saves at once; GetObject goes through LoadObject, which
 * does nothing if an object is present. Both call virtual methods, so the bridge class changes the
 * formats without replacing them. The owner is held weakly and is passed along when XML is written
 * or read.
 */
#include "serialization/formats/SerializedObject.h"

#include "engine/scene/SceneObject.h"
#include "foundation/json/JsonMarks.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(ISerializedObject) {}

QORV_DESCRIBE(SerializedObjectText) {
  type.Implements<ISerializedObject>();
  type.Add("m_sObjectData", &Self::m_sObjectData).JsonIgnore();
  type.Add("m_pObject", &Self::m_pObject).JsonIgnore();
}

QORV_DESCRIBE(SerializedObjectBridgeText) {
  type.With(New<JsonOptIn>());
  QORV_FIELDS(m_sJsonData);
}

SceneObject* SerializedObjectText::GetObjectOwner() const {
  if (!m_pObjectOwner) return nullptr;
  const Ref<Object> owner = Ref<Object>::Adopt(m_pObjectOwner->Lock());
  return As<SceneObject>(owner.Get());  // the scene keeps the object alive
}

void SerializedObjectText::SetObjectOwner(SceneObject* a_pOwner) {
  m_pObjectOwner = a_pOwner ? std::make_shared<WeakCell>(a_pOwner) : nullptr;
}

void SerializedObjectText::SetObject(const Ref<Object>& a_pObject) {
  if (a_pObject && !a_pObject->Type().Fits(GetObjectType())) {
    throw WrongType("SetObject() called with the incorrect type of object.");
  }
  m_pObject = a_pObject;
  // While the game is running this leaves the text as it was, so only the object in memory
  // changes.
  SaveObject();
}

Ref<Object> SerializedObjectText::GetObject() {
  LoadObject();
  return m_pObject;
}

std::string SerializedObjectText::ToString() const {
  return m_pObject ? m_pObject->ToString() : "";
}

void SerializedObjectText::Take(const Value& a_object) {
  Object* object = a_object.GetObject();
  m_pObject = object && object->Type().Fits(GetObjectType()) ? object : nullptr;
}

void SerializedObjectText::SaveObject() {
  if (SerializerBridge::IsPlaying()) return;
  m_sObjectData = m_pObject ? SerializerBridge::ToXML(m_pObject, GetObjectOwner()) : "";
}

void SerializedObjectText::LoadObject() {
  // If the text gives no fitting object, m_pObject stays null and the text is read again at the
  // next access.
  if (!m_pObject && !m_sObjectData.empty()) Take(SerializerBridge::FromXML(m_sObjectData, GetObjectOwner()));
}

void SerializedObjectBridgeText::SaveObject() {
  if (SerializerBridge::IsPlaying()) return;
  // Both texts go first, so that a null object leaves none behind and old JSON cannot override
  // newly written XML.
  m_sObjectData.clear();
  m_sJsonData.clear();
  if (!m_pObject) return;
  if (m_format == SerializerBridgeFormat::JSON) m_sJsonData = SerializerBridge::ToJson(m_pObject);
  if (m_format == SerializerBridgeFormat::SERIALIZER_XML) {
    m_sObjectData = SerializerBridge::ToXML(m_pObject, GetObjectOwner());
  }
}

void SerializedObjectBridgeText::LoadObject() {
  if (m_pObject) return;
  SerializedObjectText::LoadObject();
  // This runs after the XML was read and replaces its result, even with null if the JSON gives no
  // fitting object.
  if (!m_sJsonData.empty()) Take(SerializerBridge::FromJson(m_sJsonData));
}

}  // namespace qorv
