// Named arguments for texts with placeholders, such as "$NUM$ of $MAX$". Pass the block and the text to a text
// component or to StringTable.
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Value.h"

namespace qorv {

// An argument: its name, its formatted value, and the options of a text that it selects.
class MadlibArg : public Object {
 public:
  virtual const std::string& Token() const = 0;
  virtual std::string Format(std::string_view a_flags, int32_t a_width, int32_t a_precision) const = 0;
  virtual Ref<MadlibArg> Clone() const = 0;
  virtual std::string GetOptionBlock() const = 0;
};

class MadlibBlock : public Object {
  QORV_TYPE(MadlibBlock, Object)
 public:
  MadlibBlock() = default;
  explicit MadlibBlock(std::string a_blockToken) : m_blockToken(std::move(a_blockToken)) {}

  // Adds or replaces an argument. If the type is the same, the existing MadlibArg is updated. Integers, floats and
  // texts can select options of a text ("[1]", "[-]", "m" for "Bob[m]"). Other values are shown by their text form.
  template <class T>
  void AddArg(std::string a_token, const T& a_value) {
    if constexpr (std::convertible_to<const T&, std::string_view>) {
      SetArg(std::move(a_token), std::string(std::string_view(a_value)));
    } else {
      SetArg(std::move(a_token), Value(a_value));
    }
  }
  const std::vector<Ref<MadlibArg>>& ArgumentList() const { return m_madlibs; }
  bool Empty() const { return m_madlibs.empty(); }
  bool ContainsArg(std::string_view a_token) const;
  bool RemoveExistingArg(std::string_view a_token);
  void Clear() { m_madlibs.clear(); }
  void SetToken(std::string a_blockToken) { m_blockToken = std::move(a_blockToken); }
  const std::string& GetToken() const { return m_blockToken; }

 private:
  void SetArg(std::string a_token, Value a_value);

  std::string m_blockToken;
  std::vector<Ref<MadlibArg>> m_madlibs;  // in the order in which they were added
};

class MadlibBlockList : public Object {
  QORV_TYPE(MadlibBlockList, Object)
 public:
  void Add(Ref<MadlibBlock> a_block) { m_madlibBlocks.push_back(std::move(a_block)); }
  void Clear() { m_madlibBlocks.clear(); }
  bool Contains(const MadlibBlock* a_block) const;
  bool Remove(const MadlibBlock* a_block);
  size_t Count() const { return m_madlibBlocks.size(); }
  Ref<MadlibBlock>& operator[](size_t a_index) { return m_madlibBlocks.at(a_index); }
  auto begin() const { return m_madlibBlocks.begin(); }
  auto end() const { return m_madlibBlocks.end(); }

 private:
  std::vector<Ref<MadlibBlock>> m_madlibBlocks;
};

}  // namespace qorv
