/*
 * Checks that a port answers through the newest installation still alive and falls back to the
 * plain NamePort, which answers '-', when none is left. The optionals let the test end
 * installations in an order other than the reverse of their creation.
 */
#include "foundation/Port.h"

#include <gtest/gtest.h>

#include <optional>

namespace qorv {
namespace {

struct NamePort : PortOf<NamePort> {
  virtual ~NamePort() = default;
  virtual char Name() const { return '-'; }
};
struct Named : NamePort {
  explicit Named(char a_name) : name(a_name) {}
  char Name() const override { return name; }
  char name;
};

TEST(Port, UsesLatestInstallationThatStillExists) {
  Named a('a'), b('b'), c('c');
  std::optional<NamePort::Installation> first, second, third;
  EXPECT_EQ(NamePort::Get().Name(), '-');
  EXPECT_FALSE(NamePort::IsInstalled());
  first.emplace(a), second.emplace(b), third.emplace(c);
  EXPECT_EQ(NamePort::Get().Name(), 'c');
  // Ending b leaves c in use, and b must not come back once c ends, so a is next.
  second.reset();  // from the middle
  EXPECT_EQ(NamePort::Get().Name(), 'c');
  third.reset();
  EXPECT_EQ(NamePort::Get().Name(), 'a');
  first.reset();
  EXPECT_FALSE(NamePort::IsInstalled());
}

}  // namespace
}  // namespace qorv
