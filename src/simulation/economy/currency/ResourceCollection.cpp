/*
 * Keeps amounts per resource type in a sparse map and reads them from JSON records. Changes of
 * amounts end in Set, which erases a type whose amount becomes 0, so Get can treat a missing type
 * as 0. The functions that work on whole collections walk a copy of the map and apply their change
 * type by type.
 */
#include "simulation/economy/currency/ResourceCollection.h"

#include <fmt/format.h>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"

namespace qorv {

// Ignores amounts below 1.
static void ReadResources(ResourceCollection& a_balances, QSJsonReader& a_reader) {
  a_reader.ProcessObject([&](QSJsonReader& a_reader, const std::string& a_name) {
    Enums::RTYPE type{};
    // An unknown name stops the reading with an error, while a known NONE is skipped below.
    if (!Enum<Enums::RTYPE>::TryParse(a_name, type)) throw JsonError("Unknown resource: " + a_name);
    const int32_t amount = a_reader.ValueAsInt();
    // Set replaces, so if a type occurs twice with 5 and then 7, the result is 7.
    if (type != Enums::RTYPE::NONE && amount >= 1) a_balances.Set(type, amount);
  });
}

QORV_DESCRIBE(ResourceCollection) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_resources", &Self::m_resources).InJson().With(ReadBy<Self>(&ReadResources));
}
QORV_DESCRIBE(ResourceData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_type", &Self::m_type).InJson();
  type.Add("m_amount", &Self::m_amount).InJson();
}

ResourceCollection::ResourceCollection(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

int32_t ResourceCollection::Get(RTYPE a_type) const {
  const auto found = m_resources.find(a_type);
  return found == m_resources.end() ? 0 : found->second;
}

void ResourceCollection::Set(RTYPE a_type, int32_t a_value) {
  if (a_value == 0) {
    m_resources.erase(a_type);
  } else {
    m_resources[a_type] = a_value;
  }
}

void ResourceCollection::Add(const ResourceCollection& a_other) {
  // The copy is needed because a_other may be this collection, which Set changes during the loop.
  for (const auto& [type, amount] : std::map(a_other.m_resources)) Add(type, amount);
}

void ResourceCollection::Subtract(const ResourceCollection& a_other) {
  // Subtracting a collection from itself erases each entry on the way, so the loop must not walk
  // the live map.
  for (const auto& [type, amount] : std::map(a_other.m_resources)) {
    const bool wasHere = m_resources.contains(type);
    Subtract(type, amount);
    // With 3 here, subtracting 5 gives -2 and the type is removed. A type that was not here keeps
    // its -5 as a debt.
    if (wasHere && Get(type) < 0) m_resources.erase(type);
  }
}

Ref<ResourceCollection> ResourceCollection::Subtract(const ResourceCollection& a_first,
                                                     const ResourceCollection& a_second) {
  // Works on a copy, so both arguments stay unchanged.
  const auto result = New<ResourceCollection>(a_first);
  result->Subtract(a_second);
  return result;
}

void ResourceCollection::MultiplyAndDivide(int32_t a_multiplier, int32_t a_divider) {
  // Multiplying first loses the fraction only once: 5 * 3 / 2 gives 7. A result of 0, as in 1 * 1
  // / 2, removes the type. a_divider must not be 0, and the product must fit into int32_t.
  for (const auto& [type, amount] : std::map(m_resources)) Set(type, amount * a_multiplier / a_divider);
}

std::string ResourceCollection::ToString() const {
  std::string text;
  for (const auto& [type, amount] : m_resources) {
    text += fmt::format("{}{}: {}", text.empty() ? "" : ", ", Value(type).ToText(), amount);
  }
  return text.empty() ? "{ }" : "{ " + text + "}";
}

}  // namespace qorv
