// The newer of two classes for authored lists, used for loot and for the conditions and results of the rule engine. The
// list is stored as XML, an array of lines, or JSON. If there are several, the first of these is used.
#pragma once

#include "engine/content/SerializedItems.h"
#include "serialization/json/SerializerBridge.h"

namespace qorv {

class SerializedListBridge : public SerializedItems {
  QORV_TYPE(SerializedListBridge, SerializedItems)
 public:
  SerializedListBridge() = default;
  explicit SerializedListBridge(const TypeInfo& a_pType, SerializerBridgeFormat a_format = SerializerBridgeFormat::JSON)
      : SerializedItems(a_pType), m_format(a_format) {}

  // The format in which a content editor stores the list.
  SerializerBridgeFormat GetEmbeddedFormat() const { return m_format; }
  void SetEmbeddedFormat(SerializerBridgeFormat a_format);

  void LoadList() override;
  void SaveList() override;

 private:
  void OnPreSave() { LoadList(); }

  SerializerBridgeFormat m_format = SerializerBridgeFormat::JSON;
  std::string m_sListData;
  std::vector<std::string> m_pListCache;
  std::string m_sJson;
};

}  // namespace qorv
