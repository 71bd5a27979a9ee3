// XML as a tree: configuration, authored lists, locale manifests, event formats. Nothing is fetched or included
// while reading, whatever the text asks for. White space between elements carries no meaning.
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

// A place in a document, or none. Valid as long as the document.
class XmlNode {
 public:
  XmlNode() = default;
  explicit operator bool() const { return m_node; }
  bool operator==(const XmlNode&) const = default;

  bool IsElement() const;
  bool IsComment() const;
  std::string_view Name() const;   // of an element
  std::string_view Value() const;  // of a text or comment
  std::string InnerText() const;   // all texts below, one after the other
  std::optional<std::string_view> Attribute(std::string_view a_name) const;

  // In the order of the text. All kinds of nodes unless a name is asked for.
  XmlNode FirstChild() const;
  XmlNode Next() const;
  XmlNode Child(std::string_view a_name) const;  // the first element of that name
  class Iterator;
  Iterator begin() const;  // over the children
  Iterator end() const;

  XmlNode AddElement(std::string_view a_name);
  // Throw std::invalid_argument for control characters, which XML cannot hold.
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

  // Replaces the content. Gives an empty text, or what is wrong and where; what stood before the fault is kept then.
  std::string Read(std::string_view a_bytes);
  // Indented, without a declaration.
  std::string ToText() const;
  void Clear();

  XmlNode Root() const;  // holds the outermost element and the comments beside it

 private:
  std::unique_ptr<pugi::xml_document> m_document;
};

}  // namespace qorv
