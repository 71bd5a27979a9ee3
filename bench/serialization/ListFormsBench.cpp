#include <benchmark/benchmark.h>

#include "foundation/types/Describe.h"
#include "foundation/types/FieldAttributes.h"
#include "serialization/formats/SerializerArray.h"
#include "serialization/json/SerializerBridge.h"

namespace qorv {
namespace {

// Like the requirements of the rule engine: small objects of several classes in one list.
class BenchRequirement : public Object {
  QORV_TYPE(BenchRequirement, Object)
 public:
  bool m_not = false;
  int m_operator = 1;
  std::string m_name = "TownLevel";
};
class BenchLevelRequirement : public BenchRequirement {
  QORV_TYPE(BenchLevelRequirement, BenchRequirement)
 public:
  int m_level = 12;
  float m_share = 0.5F;
};

}  // namespace

QORV_DESCRIBE(BenchRequirement) {
  type.With(New<PropertyFlagsAttribute>());
  QORV_FIELDS(m_not, m_operator, m_name);
}
QORV_DESCRIBE(BenchLevelRequirement) {
  QORV_FIELDS(m_level, m_share);
}

namespace {

constexpr int c_count = 1000;

Value Requirements() {
  std::vector<Value> list;
  for (int i = 0; i < c_count; ++i) list.push_back(New<BenchLevelRequirement>());
  return list;
}

void CountItems(benchmark::State& a_state) {
  a_state.SetItemsProcessed(a_state.iterations() * c_count);
}

void RequirementsFromLines(benchmark::State& a_state) {
  const auto lines = SerializerBridge::ToArray(Requirements());
  for (auto _ : a_state) {
    benchmark::DoNotOptimize(SerializerBridge::FromArray(lines, TypeOf<std::vector<Value>>(), nullptr));
  }
  CountItems(a_state);
}
BENCHMARK(RequirementsFromLines);

void RequirementsFromJson(benchmark::State& a_state) {
  const std::string json = SerializerBridge::ToJson(Requirements());
  for (auto _ : a_state) benchmark::DoNotOptimize(SerializerBridge::FromJson(json));
  CountItems(a_state);
}
BENCHMARK(RequirementsFromJson);

void RequirementsToJson(benchmark::State& a_state) {
  const Value list = Requirements();
  for (auto _ : a_state) benchmark::DoNotOptimize(SerializerBridge::ToJson(list));
  CountItems(a_state);
}
BENCHMARK(RequirementsToJson);

void RequirementsFromXML(benchmark::State& a_state) {
  const std::string one = SerializerBridge::ToXML(New<BenchLevelRequirement>(), nullptr);
  const size_t start = one.find("<Class"), end = one.rfind("</Objects>");
  std::string xml = "<Objects><Class Name=\"class SerializedListBridge\">";
  for (int i = 0; i < c_count; ++i) xml += "<m_Objects>" + one.substr(start, end - start) + "</m_Objects>";
  xml += "</Class></Objects>";
  for (auto _ : a_state) benchmark::DoNotOptimize(SerializerBridge::FromXML(xml, nullptr));
  CountItems(a_state);
}
BENCHMARK(RequirementsFromXML);

}  // namespace
}  // namespace qorv
