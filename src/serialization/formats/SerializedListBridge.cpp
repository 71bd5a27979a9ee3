/*
 * Keeps an authored list in one of three text formats. LoadList fills m_objects once, from the
 * first text that is not empty, and SaveList writes it in the format given by m_format. Reading
 * ignores m_format, so a list saved in one format can still be loaded after another is chosen.
 */
#include "serialization/formats/SerializedListBridge.h"

#include "foundation/types/Describe.h"
#include "foundation/types/FieldAttributes.h"

namespace qorv {

QORV_DESCRIBE(SerializedListBridge) {
  QORV_FIELDS(m_sListType, m_sListData, m_pListCache, m_sJson);
  type.Add("m_Objects", &Self::m_objects).With(New<PropertyFlagsAttribute>());
  type.Method("OnPreSave", &Self::OnPreSave).Private();
}

void SerializedListBridge::SetEmbeddedFormat(SerializerBridgeFormat a_format) {
  LoadList();
  m_format = a_format;
  SaveList();
}

void SerializedListBridge::LoadList() {
  if (m_objects) return;
  ResolveListType();
  Value list;
  if (!m_sListData.empty()) {
    const Value stored = SerializerBridge::FromXML(m_sListData, GetListOwner());
    // XML is written from the whole bridge (see SaveList), while the other two formats hold just
    // the items.
    if (auto* bridge = stored.GetObject<SerializedListBridge>()) m_objects = bridge->m_objects;
  } else if (!m_pListCache.empty()) {
    list = SerializerBridge::FromArray(m_pListCache, TypeOf<std::vector<Value>>(), GetListOwner());
  } else if (!m_sJson.empty()) {
    list = SerializerBridge::FromJson(m_sJson);
  }
  if (const auto* items = list.Get<std::vector<Value>>()) m_objects = *items;
  if (!m_objects) m_objects.emplace();
}

void SerializedListBridge::SaveList() {
  if (SerializerBridge::IsPlaying()) return;
  LoadList();
  // All three are cleared because LoadList prefers XML: after a change from XML to JSON, leftover
  // XML would hide the new text.
  m_sListData.clear();
  m_pListCache.clear();
  m_sJson.clear();
  if (!m_objects->empty()) {
    switch (m_format) {
      case SerializerBridgeFormat::JSON:
        m_sJson = SerializerBridge::ToJson(*m_objects);
        break;
      case SerializerBridgeFormat::SERIALIZER_ARRAY:
        m_pListCache = SerializerBridge::ToArray(*m_objects);
        break;
      case SerializerBridgeFormat::SERIALIZER_XML:
        m_sListData = SerializerBridge::ToXML(this, nullptr);
        break;
    }
  }
  m_sListType = m_listType ? m_listType->FullName() : "";
}

}  // namespace qorv
