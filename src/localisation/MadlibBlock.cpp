#include "localisation/MadlibBlock.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/NotBuilt.h"

namespace qorv {

QORV_DESCRIBE(MadlibBlock) {}
QORV_DESCRIBE(MadlibBlockList) {}

namespace {

class ValueArg final : public MadlibArg {
 public:
  ValueArg(std::string a_token, Value a_value)
      : m_madlibToken(std::move(a_token)), m_madlibArgument(std::move(a_value)) {}

  const std::string& Token() const override { return m_madlibToken; }
  std::string Format(std::string_view, int32_t, int32_t) const override { NotBuilt("MadlibArg::Format"); }
  Ref<MadlibArg> Clone() const override { return New<ValueArg>(m_madlibToken, m_madlibArgument); }
  std::string GetOptionBlock() const override { NotBuilt("MadlibArg::GetOptionBlock"); }

 private:
  std::string m_madlibToken;
  Value m_madlibArgument;
};

auto Find(const std::vector<Ref<MadlibArg>>& a_args, std::string_view a_token) {
  return std::ranges::find_if(a_args, [&](const Ref<MadlibArg>& a_arg) { return a_arg->Token() == a_token; });
}

}  // namespace

bool MadlibBlock::ContainsArg(std::string_view a_token) const {
  return Find(m_madlibs, a_token) != m_madlibs.end();
}

bool MadlibBlock::RemoveExistingArg(std::string_view a_token) {
  const auto found = Find(m_madlibs, a_token);
  if (found == m_madlibs.end()) return false;
  m_madlibs.erase(found);
  return true;
}

void MadlibBlock::Put(std::string a_token, Value a_value) {
  RemoveExistingArg(a_token);
  m_madlibs.push_back(New<ValueArg>(std::move(a_token), std::move(a_value)));
}

}  // namespace qorv
