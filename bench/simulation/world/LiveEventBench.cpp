/*
 * Times one spending of energy while many live events listen for missions. The setup enlarges the
 * manifest with event templates that share a single lifetime controller, then begins 20 events and
 * boosts them. The manifest has to be complete before its OnPostLoad(), and the events begin after
 * that.
 */
#include <benchmark/benchmark.h>

#include "simulation/economy/missions/MissionEventLifetimeControllerTemplate.h"
#include "simulation/economy/rules/ActivityRequirements.h"
#include "simulation/economy/rules/RequirementList.h"
#include "tests/simulation/world/TestEvents.h"

namespace qorv {
namespace {

// Each mission event of a battle visits all live events: here 20 events with all their parts, among 200 templates of
// which most have no instance.
void MissionEventOfManyLiveEvents(benchmark::State& a_state) {
  TestEvents events;
  const auto controller = New<MissionEventLifetimeControllerTemplate>();
  controller->TemplateID = 1;
  controller->m_requirements->AddRequirement(New<ReqTownLevelChanged>(30));
  events.manager->Manifest->m_missionEventLifetimeControllers.m_lifetimeControllerTempates = {controller};
  // INT32_MAX / 2 is 1073741823, which puts the first breakpoint far away and still leaves room to
  // add to it without overflow.
  for (const auto& bar : events.bars->Manifest->Templates) bar->m_breakpoints[0]->m_value = INT32_MAX / 2;
  for (int32_t id = 1000; id < 1199; ++id) {
    const auto kind = New<QorvEventTemplate>();
    kind->m_templateID = id;
    kind->m_lifetimeControllerData = New<QorvEventLifetimeControllerData>();
    kind->m_lifetimeControllerData->m_controllerType = QorvEventTemplate::LifetimeControllerType::MISSIONEVENT;
    // Refers to the controller above, whose TemplateID is 1.
    kind->m_lifetimeControllerData->m_controllerTemplateID = 1;
    events.manager->Manifest->m_eventTemplates.push_back(kind);
  }
  events.manager->Manifest->OnPostLoad();
  for (int i = 0; i < 20; ++i) {
    // The first argument runs from 1 to 20 hours, so no two events share it.
    events.Begin(TimeSpan::FromHours(1 + i), TimeSpan::FromHours(30)).BoostEvent();
  }
  // A named local, so that it lasts until the loop has ended.
  const AnalyticsPort::Installation none(AnalyticsPort::None());
  for (auto _ : a_state) benchmark::DoNotOptimize(events.SpendEnergy());
}
BENCHMARK(MissionEventOfManyLiveEvents)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
