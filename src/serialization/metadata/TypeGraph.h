// The dependencies between types. They determine the order in which TypeWriter writes the types: a type follows those
// it depends on, except in cycles. TypeIndex fills the graph; TypeWriter also uses it to find templates by full name.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "serialization/metadata/TypeTemplate.h"

namespace qorv::MetadataGen {

class TypeLibrary;

class TypeGraph {
 public:
  struct Node {
    TypeTemplatePtr Template;
    std::vector<std::string> Links;  // full names of the types that this one depends on
    std::vector<std::string> ReferencedBy;

    const std::string& ID() const { return Template->FullName; }
    const std::string& ToString() const { return ID(); }
  };

  int32_t Count() const { return static_cast<int32_t>(m_nodes.size()); }
  const std::deque<Node>& Nodes() const { return m_nodes; }  // in the order in which they were added

  TypeTemplatePtr Find(std::string_view a_name) const;
  Node* FindNode(std::string_view a_id) const;

  void Add(const TypeTemplatePtr& a_template) { GetNode(a_template); }
  Node& GetNode(const TypeTemplatePtr& a_template);
  // Declares that a_from depends on a_to.
  void Add(const TypeTemplatePtr& a_from, const TypeTemplatePtr& a_to);

  // Adds dependencies that can only be determined once all types have been added. Call once, before Resolve.
  void BuildImplicitLinks();
  // Returns all templates in the order of writing. Sets the WriteOrder of each template, and sorts its nested types.
  std::vector<TypeTemplatePtr> Resolve() const;

  // Owns the types that the templates point to after TypeWriter has run.
  std::shared_ptr<TypeLibrary> Library;

 private:
  void LinkUnlessLinked(Node& a_from, Node& a_to);
  void LinkArguments(Node& a_node);

  std::deque<Node> m_nodes;
  std::unordered_map<std::string_view, Node*> m_byName;  // the keys refer to the names in the templates
};

}  // namespace qorv::MetadataGen
