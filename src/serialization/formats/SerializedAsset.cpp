/*
 * Loads an object from a named text asset on demand and holds on to it. GetAsset calls Load while
 * nothing is held; Load fetches the text, Decode picks the reader by the ending of the name, and
 * Take accepts the result only if it fits GetBaseType(). A new name does not drop the held object,
 * so Reset or Load must follow before GetAsset can return another one.
 */
#include "serialization/formats/SerializedAsset.h"

#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Letters.h"
#include "foundation/types/FieldAttributes.h"
#include "serialization/formats/SerializerJSON.h"
#include "serialization/formats/SerializerXML.h"
#include "serialization/ports/AssetPort.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(ISerializedAsset) {}

QORV_DESCRIBE(SerializedAssetText) {
  type.Implements<ISerializedAsset>();
  QORV_FIELDS(m_sAssetName);
  type.Method("OnPostLoad", &Self::OnPostLoad).Private();
}

LogSubSystem& SerializedAssetText::SubSys = LogSubSystem::Create("SerializedAsset", LogLevel::All);

Ref<Object> SerializedAssetText::GetAsset() {
  // After a failed load nothing is held, so the next call tries again.
  if (!m_pAsset) Load();
  return m_pAsset;
}

void SerializedAssetText::SetAsset(const Ref<Object>& a_pAsset) {
  // Null passes this check and clears the held asset.
  if (a_pAsset && !a_pAsset->Type().Fits(GetBaseType())) {
    throw WrongType("Trying call SetAsset() with the wrong asset type!");
  }
  m_pAsset = a_pAsset;
}

void SerializedAssetText::Reset() {
  m_sAssetName.clear();
  m_pAsset = nullptr;
}

void SerializedAssetText::OnPostLoad() {
  if (!m_sAssetName.empty()) Load();
}

bool SerializedAssetText::Load() {
  if (m_sAssetName.empty()) return false;
  const std::optional<std::string> text = AssetPort::Get().LoadText(m_sAssetName);
  if (!text || text->empty()) return false;
  try {
    Decode(*text);
  } catch (const std::exception&) {  // a damaged asset counts as missing
  }
  return static_cast<bool>(m_pAsset);
}

void SerializedAssetText::Decode(const std::string& a_text) {
  // Lower case makes "Items.XML" match too. With any other ending, nothing is read and the held
  // asset stays.
  const std::string name = ToLower(m_sAssetName);
  if (name.ends_with(".xml")) {
    SerializerXML xml;
    xml.SetData(a_text);
    Take(xml.Load());
  } else if (name.ends_with(".json")) {
    SerializerJSON json;
    json.SetData(a_text);
    // Take also clears an asset held from before, so the test below tells whether this text gave a
    // fitting object.
    Take(json.Load());
    // The text is not in the list format, so read it as a plain record of the class.
    if (!m_pAsset) m_pAsset = JsonRecords::ReadObject(Json::Parse(a_text), GetBaseType(), {});
  }
}

void SerializedAssetText::Take(const Value& a_object) {
  Object* object = a_object.GetObject();
  m_pAsset = object && object->Type().Fits(GetBaseType()) ? object : nullptr;
}

const std::string& SerializedAssetConstants::AssetFolder() {
  // The choice is made at the first call and kept until the program ends.
  static const std::string folder = AssetPort::Get().BundlesEnabled() ? "Bundles/" : "Resources/";
  return folder;
}

}  // namespace qorv
