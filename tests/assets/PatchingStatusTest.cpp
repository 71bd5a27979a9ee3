#include "assets/PatchingStatus.h"

#include <gtest/gtest.h>

namespace qorv {
namespace {

using Type = PatchingStatus::EventType;

TEST(PatchingStatus, RaisesEventsOnlyWithListeners) {
  EXPECT_FALSE(PatchingStatus::GetHandler(Type::Started));
  int64_t heard = 0;
  PatchingStatus::PatchingStarted.Add(
      nullptr, [&](Object*, const PatchingStatus::PatchEventArgs& a_args) { heard += a_args.m_downloadKB; });
  PatchingStatus::PatchEventArgs args;
  args.m_downloadKB = 5;
  PatchingStatus::SendEvent(nullptr, PatchingStatus::GetHandler(Type::Started), &args);
  PatchingStatus::SendEvent(nullptr, PatchingStatus::GetHandler(Type::Started), nullptr);
  PatchingStatus::SendEvent(nullptr, PatchingStatus::GetHandler(Type::Complete), &args);
  EXPECT_EQ(heard, 5);
  EXPECT_FALSE(PatchingStatus::GetHandler(static_cast<Type>(5)));
}

}  // namespace
}  // namespace qorv
