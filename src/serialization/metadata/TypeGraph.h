// Which types need which others, and from that the order in which TypeWriter writes them: what others need comes first.
// TypeIndex fills the graph; it is also the writer's table from full names to templates.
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
    std::vector<std::string> Links;  // full names of what it needs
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
  // a_from needs a_to.
  void Add(const TypeTemplatePtr& a_from, const TypeTemplatePtr& a_to);

  // Adds what only shows once all types are there. Called once, before Resolve.
  void BuildImplicitLinks();
  // All templates in the order of writing. Tells each its place and sorts its nested types by theirs.
  std::vector<TypeTemplatePtr> Resolve() const;

  // What the templates' built types point into once they were written.
  std::shared_ptr<TypeLibrary> Library;

 private:
  void LinkUnlessLinked(Node& a_from, Node& a_to);
  void LinkArguments(Node& a_node);

  std::deque<Node> m_nodes;
  std::unordered_map<std::string_view, Node*> m_byName;  // the keys are the templates' own names
};

}  // namespace qorv::MetadataGen
