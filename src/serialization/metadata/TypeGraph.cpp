#include "serialization/metadata/TypeGraph.h"

#include <algorithm>
#include <limits>
#include <span>

namespace qorv::MetadataGen {

namespace {

bool Holds(const std::vector<std::string>& a_names, const std::string& a_name) {
  return std::ranges::find(a_names, a_name) != a_names.end();
}

bool IsLinked(const TypeGraph::Node& a_left, const TypeGraph::Node& a_right) {
  return a_left.ID() == a_right.ID() || Holds(a_left.Links, a_right.ID()) || Holds(a_right.Links, a_left.ID());
}

void Link(TypeGraph::Node& a_from, TypeGraph::Node& a_to) {
  a_from.Links.push_back(a_to.ID());
  a_to.ReferencedBy.push_back(a_from.ID());
}

bool IsNestedIn(const TypeGraph::Node& a_root, const TypeGraph::Node& a_child) {
  return a_child.ID().starts_with(a_root.ID());
}

// The nodes that are not in the order yet. Links to nodes that have been placed are ignored.
class Unplaced {
 public:
  struct Item {
    const TypeGraph::Node* node = nullptr;
    std::vector<Item*> links;
    std::vector<Item*> referencedBy;
    bool isIdle = true;
    int visit = 0;  // the order of visits in FindGroups; 0: not visited
    int group = 0;
  };
  using Templates = std::vector<TypeTemplatePtr>;

  explicit Unplaced(const std::deque<TypeGraph::Node>& a_nodes) : m_items(a_nodes.size()) {
    for (size_t i = 0; i < a_nodes.size(); ++i) {
      m_items[i].node = &a_nodes[i];
      m_byName[a_nodes[i].ID()] = &m_items[i];
      m_idle.push_back(&m_items[i]);
    }
    for (Item& item : m_items) {
      for (const std::string& name : item.node->Links) item.links.push_back(m_byName.at(name));
      for (const std::string& name : item.node->ReferencedBy) item.referencedBy.push_back(m_byName.at(name));
    }
  }

  bool Any() const { return !m_idle.empty(); }

  // Places all nodes that do not depend on unplaced nodes.
  bool GetActiveForwards(Templates& a_placed) { return PlaceFree(&Item::links, a_placed); }
  // Places all nodes that no unplaced node depends on.
  bool GetActiveBackwards(Templates& a_placed) { return PlaceFree(&Item::referencedBy, a_placed); }

  // Breaks a cycle by placing the node that leads to the fewest unplaced nodes.
  void ResolveConflicted(Templates& a_placed) {
    FindGroups();
    Item* best = nullptr;
    int least = c_many;
    for (Item* item : m_idle) {
      const int count = CountLinks(*item);
      if (count > least) continue;
      if (count == least && best &&
          (best->node->Links.size() < item->node->Links.size() || IsNestedIn(*best->node, *item->node))) {
        continue;
      }
      best = item;
      least = count;
    }
    // A nested type must not precede the type that contains it, unless that one leads to more nodes.
    while (best->node->Template->IsNested) {
      const auto enclosing = m_byName.find(best->node->Template->DeclaringTypeName);
      if (enclosing == m_byName.end() || !enclosing->second->isIdle || CountLinks(*enclosing->second) != least) break;
      best = enclosing->second;
    }
    Place(*best, a_placed);
  }

 private:
  static constexpr int c_many = std::numeric_limits<int>::max();

  bool PlaceFree(std::vector<Item*> Item::* a_links, Templates& a_placed) {
    std::vector<Item*> active;
    for (Item* item : m_idle) {
      if (std::ranges::none_of(item->*a_links, &Item::isIdle)) active.push_back(item);
    }
    for (Item* item : active) Place(*item, a_placed);
    return !active.empty();
  }

  void Place(Item& a_item, Templates& a_placed) {
    a_item.isIdle = false;
    std::erase(m_idle, &a_item);
    a_placed.push_back(a_item.node->Template);
  }

  // Returns the number of unplaced nodes that the node leads to, including itself if it is in a cycle. Only the
  // smallest number matters, and it belongs to a node that leads to a single closed group. For all other nodes this
  // returns c_many.
  int CountLinks(const Item& a_item) const {
    int group = 0;
    for (const Item* next : a_item.links) {
      if (!next->isIdle) continue;
      if (group != 0 && next->group != group) return c_many;
      group = next->group;
    }
    return m_closedSizes[group];
  }

  // Finds the groups of unplaced nodes that all lead to each other (strongly connected components), with Tarjan's
  // algorithm.
  void FindGroups() {
    for (Item* item : m_idle) item->visit = item->group = 0;
    m_visits = 0;
    m_closedSizes.assign(1, c_many);
    for (Item* item : m_idle) {
      if (item->visit == 0) Visit(*item);
    }
  }

  // Returns the earliest visited node without a group that the node leads to.
  int Visit(Item& a_item) {
    const size_t start = m_path.size();
    m_path.push_back(&a_item);
    int earliest = a_item.visit = ++m_visits;
    for (Item* next : a_item.links) {
      if (!next->isIdle || next->group != 0) continue;
      earliest = std::min(earliest, next->visit == 0 ? Visit(*next) : next->visit);
    }
    if (earliest < a_item.visit) return earliest;

    const int group = static_cast<int>(m_closedSizes.size());
    const std::span members = std::span(m_path).subspan(start);
    for (Item* member : members) member->group = group;
    const auto isInside = [group](const Item* a_item) { return !a_item->isIdle || a_item->group == group; };
    const auto staysInside = [&](const Item* a_item) { return std::ranges::all_of(a_item->links, isInside); };
    const bool isClosed = std::ranges::all_of(members, staysInside);
    m_closedSizes.push_back(isClosed ? static_cast<int>(members.size()) : c_many);
    m_path.resize(start);
    return earliest;
  }

  std::vector<Item> m_items;
  std::vector<Item*> m_idle;  // in the order of the graph
  std::unordered_map<std::string_view, Item*> m_byName;

  int m_visits = 0;
  std::vector<Item*> m_path;       // nodes that have been visited, but have no group yet
  std::vector<int> m_closedSizes;  // sizes of the groups, from index 1; c_many for groups that lead to other groups
};

}  // namespace

TypeGraph::Node* TypeGraph::FindNode(std::string_view a_id) const {
  const auto found = m_byName.find(a_id);
  return found == m_byName.end() ? nullptr : found->second;
}

TypeTemplatePtr TypeGraph::Find(std::string_view a_name) const {
  const Node* node = FindNode(a_name);
  return node ? node->Template : nullptr;
}

TypeGraph::Node& TypeGraph::GetNode(const TypeTemplatePtr& a_template) {
  if (Node* node = FindNode(a_template->FullName)) return *node;
  Node& node = m_nodes.emplace_back(Node{a_template, {}, {}});
  m_byName.emplace(node.ID(), &node);
  return node;
}

void TypeGraph::Add(const TypeTemplatePtr& a_from, const TypeTemplatePtr& a_to) {
  if (a_from == a_to) return;
  Node& from = GetNode(a_from);
  Node& to = GetNode(a_to);
  if (!Holds(from.Links, to.ID())) Link(from, to);
}

void TypeGraph::LinkUnlessLinked(Node& a_from, Node& a_to) {
  if (!IsLinked(a_from, a_to)) Link(a_from, a_to);
}

// A type also depends on the arguments of its generic base and of its members' generic types.
void TypeGraph::LinkArguments(Node& a_node) {
  const TypeTemplate& type = *a_node.Template;
  if (Node* base = FindNode(type.BaseTypeName); base && base->Template->IsGenericImpl()) {
    for (const GenericArgTemplate& argument : base->Template->GenericArguments) {
      if (Node* needed = FindNode(argument.TypeName)) {
        LinkUnlessLinked(a_node, *needed);
        LinkUnlessLinked(*base, *needed);
      }
    }
  }
  for (const MemberTemplate& member : type.Members) {
    const Node* made = FindNode(member.TypeName);
    if (!made || !made->Template->IsGenericImpl()) continue;
    for (const GenericArgTemplate& argument : made->Template->GenericArguments) {
      Node* needed = argument.TypeName == type.FullName ? nullptr : FindNode(argument.TypeName);
      if (!needed) continue;
      const TypeTemplate& inner = *needed->Template;
      const bool isInside = inner.IsNested && inner.DeclaringTypeName.find(type.FullName) != std::string::npos;
      if (!isInside) LinkUnlessLinked(a_node, *needed);
    }
  }
}

void TypeGraph::BuildImplicitLinks() {
  for (Node& node : m_nodes) {
    if (Node* declaring = FindNode(node.Template->DeclaringTypeName)) LinkUnlessLinked(node, *declaring);
    LinkArguments(node);
  }
  for (Node& node : m_nodes) {
    for (const std::string& name : node.Template->NestedTypes) {
      if (Node* nested = FindNode(name)) LinkUnlessLinked(*nested, node);
    }
  }
  for (Node& node : m_nodes) {
    const size_t count = node.Links.size();  // ignore links that are added below
    for (size_t i = 0; i < count; ++i) {
      Node* outer = FindNode(node.Links[i]);
      if (!outer || !outer->Template->IsNested) continue;
      while (outer && outer->Template->IsNested) outer = FindNode(outer->Template->DeclaringTypeName);
      if (outer) LinkUnlessLinked(node, *outer);
    }
  }
}

std::vector<TypeTemplatePtr> TypeGraph::Resolve() const {
  std::vector<TypeTemplatePtr> forward, backward;
  Unplaced unplaced(m_nodes);
  while (unplaced.Any()) {
    if (unplaced.GetActiveForwards(forward)) continue;
    if (unplaced.GetActiveBackwards(backward)) continue;
    unplaced.ResolveConflicted(forward);
  }
  forward.insert(forward.end(), backward.rbegin(), backward.rend());

  for (size_t i = 0; i < forward.size(); ++i) forward[i]->WriteOrder = static_cast<int32_t>(i);
  for (const TypeTemplatePtr& type : forward) {
    std::erase_if(type->NestedTypes, [&](const std::string& a_name) { return !FindNode(a_name); });
    std::ranges::sort(type->NestedTypes, {}, [&](const std::string& a_name) { return Find(a_name)->WriteOrder; });
  }
  return forward;
}

}  // namespace qorv::MetadataGen
