// Objects as an XML document: the older form of authored lists, and that of the locale manifests.
//
//   <Objects><Class Name="class LMList">
//     <items><Class Name="class LMEntry"><ap>...</ap><nm>...</nm></Class></items>
//     <items>...</items>
//   </Class></Objects>
//
// The items of a list are elements of the field's name, one after the other.
#pragma once

#include "foundation/files/Xml.h"
#include "serialization/formats/Serializer.h"

namespace qorv {

class SerializerXML : public Serializer {
 public:
  std::string GetData() const override { return GetXML(); }
  void SetData(std::string a_data) override;
  void Save(const Value& a_object) override;
  Value Load() override;

  std::string GetXML() const { return m_XML.ToText(); }
  void ParseXML(std::string_view a_text);  // throws SerializerError when it is malformed
  // The document from and to a file.
  void LoadXML(const std::string& a_fileName);
  void SaveXML(const std::string& a_fileName) const;

 private:
  void SaveObject(XmlNode a_parent, const Value& a_object);
  void SaveProperty(XmlNode a_parent, const std::string& a_name, const PropertyType& a_declared, const Value& a_value);
  // The object in the "Class" element below; a_place is filled instead of a new object where it can be.
  Value LoadObject(XmlNode a_element, Object* a_place);
  // Moves a_node behind what it read.
  Value LoadProperty(XmlNode& a_node, const PropertyType& a_declared, Object* a_place);
  Value LoadValue(XmlNode a_node, const PropertyType& a_declared, Object* a_place);

  XmlDocument m_XML;
  int m_depth = 0;
};

}  // namespace qorv
