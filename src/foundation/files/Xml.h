// XML documents as trees: configuration, authored lists, locale manifests, event formats. Reading never loads external
// entities or other files. White space between elements is ignored.
#pragma once

#include <iterator>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace pugi {
struct xml_node_struct;
class xml_document;
}  // namespace pugi

namespace qorv {

// A node of a document, or null. Valid as long as the document.
class XmlNode {
 public:
  XmlNode() = default;
  explicit operator bool() const { return m_node; }
  bool operator==(const XmlNode&) const = default;

  bool IsElement() const;
  bool IsComment() const;
  std::string_view Name() const;   // of an element
  std::string_view Value() const;  // of a text or comment
  std::string InnerText() const;   // all texts below this node, joined
  std::optional<std::string_view> Attribute(std::string_view a_name) const;

  // In document order. FirstChild and Next return nodes of all kinds, including texts and comments.
  XmlNode FirstChild() const;
  XmlNode Next() const;
  XmlNode Child(std::string_view a_name) const;  // the first child element with that name
  class Iterator;
  Iterator begin() const;  // iterates over the children
  Iterator end() const;

  XmlNode AddElement(std::string_view a_name);
  // Both throw std::invalid_argument for control characters that XML does not allow.
  void SetAttribute(std::string_view a_name, std::string_view a_value);
  void AddText(std::string_view a_text);

 private:
  friend class XmlDocument;
  explicit XmlNode(pugi::xml_node_struct* a_node) : m_node(a_node) {}

  pugi::xml_node_struct* m_node = nullptr;
};

class XmlNode::Iterator {
 public:
  using value_type = XmlNode;
  using difference_type = std::ptrdiff_t;

  Iterator() = default;
  explicit Iterator(XmlNode a_node) : m_node(a_node) {}
  XmlNode operator*() const { return m_node; }
  Iterator& operator++() {
    m_node = m_node.Next();
    return *this;
  }
  Iterator operator++(int) {
    Iterator before = *this;
    ++*this;
    return before;
  }
  bool operator==(const Iterator&) const = default;

 private:
  XmlNode m_node;
};

inline XmlNode::Iterator XmlNode::begin() const {
  return Iterator(FirstChild());
}
inline XmlNode::Iterator XmlNode::end() const {
  return Iterator();
}

class XmlDocument {
 public:
  XmlDocument();
  ~XmlDocument();
  XmlDocument(XmlDocument&&) noexcept;
  XmlDocument& operator=(XmlDocument&&) noexcept;

  // Replaces the document. Returns an empty string, or a description of the first error with its position; the nodes
  // before the error are kept then.
  std::string Read(std::string_view a_bytes);
  // Returns the document as indented text, without an XML declaration.
  std::string ToText() const;
  void Clear();

  XmlNode Root() const;  // the parent of the outermost element and of the comments beside it

 private:
  std::unique_ptr<pugi::xml_document> m_document;
};

}  // namespace qorv
