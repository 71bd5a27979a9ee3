/*
 * Checks how a result's requirements are joined and how a result list is cloned. Two small types
 * help: a requirement that fails and a result whose clone is null.
 */
#include "simulation/economy/rules/ClientRules.h"

#include <gtest/gtest.h>

namespace qorv {
namespace {

class Refuses final : public Requirement {
  QORV_TYPE(Refuses, Requirement)
 public:
  Ref<Requirement> Clone() const override { return New<Refuses>(*this); }
  bool TestRequirement(EventParticipant&) override { return false; }
};
QORV_DESCRIBE(Refuses) {}

class NoCopy final : public Result {
  QORV_TYPE(NoCopy, Result)
 public:
  Ref<Result> Clone() const override { return nullptr; }
};
QORV_DESCRIBE(NoCopy) {}

TEST(ClientRules, ListsEvaluateInOrderAndCloneTheirResults) {
  EventParticipant nobody;
  const auto result = New<Result>();
  const auto never = New<Refuses>();
  // The operator joins a requirement to the one after it: false OR true is true.
  never->m_operator = Requirement::Operator::ROP_OR;
  result->m_ResultRequirements->AddRequirement(never);
  EXPECT_FALSE(result->TestConditions(nobody));
  result->m_ResultRequirements->AddRequirement(New<Requirement>());
  EXPECT_TRUE(result->TestConditions(nobody));

  const auto list = New<ResultList>();
  list->AddResult(result);
  list->AddResult(New<NoCopy>());
  const Ref<ResultList> copy = list->Clone();
  // The null clone is left out. The copy has its own requirement list, so the one added next does
  // not reach the original.
  ASSERT_EQ(copy->GetResultCount(), 1);
  copy->GetResult(0)->m_ResultRequirements->AddRequirement(New<Refuses>());
  EXPECT_FALSE(copy->GetResult(0)->TestConditions(nobody));
  EXPECT_TRUE(result->TestConditions(nobody));
}

}  // namespace
}  // namespace qorv
