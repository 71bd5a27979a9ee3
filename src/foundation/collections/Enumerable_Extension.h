// Helpers for sequences that may be null: pass a container, or a pointer, Ref or std::optional to one. If a function
// argument is null, the result is empty or the default value.
#pragma once

#include <cstdint>
#include <functional>
#include <iterator>
#include <memory>
#include <optional>

#include "foundation/collections/PointerTo.h"
#include "foundation/math/Compare.h"

namespace qorv {

// A sequence whose elements are computed during iteration, anew each time. Its source must outlive it.
template <class T>
class LazySequence {
 public:
  using Step = std::function<std::optional<T>()>;  // returns the next element, or nullopt at the end

  LazySequence() = default;  // empty
  explicit LazySequence(std::function<Step()> a_start) : m_start(std::move(a_start)) {}

  class Iterator {
   public:
    explicit Iterator(Step a_next) : m_next(std::move(a_next)) { ++*this; }
    const T& operator*() const { return *m_current; }
    Iterator& operator++() {
      m_current = m_next ? m_next() : std::nullopt;
      return *this;
    }
    bool operator!=(std::nullptr_t) const { return m_current.has_value(); }

   private:
    Step m_next;
    std::optional<T> m_current;
  };
  Iterator begin() const { return Iterator(m_start ? m_start() : Step()); }
  std::nullptr_t end() const { return nullptr; }

 private:
  std::function<Step()> m_start;
};

class Enumerable_Extension {
 public:
  template <class TSource, class TResult>
  using TryParseFunc = std::function<bool(const TSource&, TResult&)>;

  template <class S>
  static bool IsNullOrEmpty(const S& a_sequence) {
    const auto* sequence = PointerTo(a_sequence);
    return !sequence || !(std::begin(*sequence) != std::end(*sequence));
  }

  // The address of the sequence, or null if it is empty.
  template <class S>
  static auto NullIfEmpty(S& a_sequence) {
    return IsNullOrEmpty(a_sequence) ? nullptr : PointerTo(a_sequence);
  }

  template <class S>
  static int32_t CountOrZero(const S& a_sequence) {
    const auto* sequence = PointerTo(a_sequence);
    if (!sequence) return 0;
    if constexpr (requires { sequence->size(); }) {
      return static_cast<int32_t>(sequence->size());
    } else {
      int32_t count = 0;
      for ([[maybe_unused]] const auto& element : *sequence) ++count;
      return count;
    }
  }

  // The first match, or a default-constructed value.
  template <class S, class P>
  static ElementOf<const S> Find(const S& a_sequence, const P& a_predicate) {
    if (const auto* sequence = PointerTo(a_sequence)) {
      for (const auto& element : *sequence) {
        if (a_predicate(element)) return element;
      }
    }
    return {};
  }

  template <class S, class F>
  static void ForEach(S&& a_sequence, const F& a_action) {
    auto* sequence = PointerTo(a_sequence);
    if (!sequence || IsNullFunction(a_action)) return;
    for (auto&& element : *sequence) a_action(element);
  }

  // A range to iterate over; empty for a null sequence.
  template <class S>
  static auto SafeEnumerator(const S& a_sequence) {
    const auto* sequence = PointerTo(a_sequence);
    using First = decltype(std::begin(*sequence));
    using Last = decltype(std::end(*sequence));
    struct Enumerator {
      First first{};
      Last last{};
      First begin() const { return first; }
      Last end() const { return last; }
    };
    return sequence ? Enumerator{std::begin(*sequence), std::end(*sequence)} : Enumerator{};
  }

  template <class T>
  static LazySequence<T> Repeat(T a_value, int32_t a_count) {
    return LazySequence<T>([=] {
      return [=, left = a_count]() mutable { return left-- > 0 ? std::optional<T>(a_value) : std::nullopt; };
    });
  }

  // The results of the function for the elements for which it returns true.
  template <class TResult, class S, class F>
  static LazySequence<TResult> SelectWhere(const S& a_sequence, F a_function) {
    const auto* sequence = PointerTo(a_sequence);
    if (!sequence || IsNullFunction(a_function)) return {};
    return LazySequence<TResult>([=] {
      return [=, next = Walk(*sequence)]() mutable -> std::optional<TResult> {
        while (const auto* element = next()) {
          TResult result{};
          if (a_function(*element, result)) return result;
        }
        return std::nullopt;
      };
    });
  }

  // The elements of all sequences that the selector returns, one sequence after the other. The selector may return
  // null.
  template <class S, class F>
  static auto SelectMany(const S& a_sequence, F a_selector) {
    using Inner = std::remove_cvref_t<std::invoke_result_t<F&, const ElementOf<const S>&>>;
    using TResult = ElementOf<const Inner>;
    const auto* sequence = PointerTo(a_sequence);
    if (!sequence || IsNullFunction(a_selector)) return LazySequence<TResult>();
    return LazySequence<TResult>([=] {
      std::shared_ptr<const Inner> inner;
      std::function<const TResult*()> nextInner;
      return [=, next = Walk(*sequence)]() mutable -> std::optional<TResult> {
        while (true) {
          if (const TResult* element = nextInner ? nextInner() : nullptr) return *element;
          nextInner = nullptr;
          const auto* outer = next();
          if (!outer) return std::nullopt;
          inner = std::make_shared<const Inner>(a_selector(*outer));
          if (const auto* elements = PointerTo(*inner)) nextInner = Walk(*elements);
        }
      };
    });
  }

  // Returns the first of several equal extremes. The comparison is a function of two elements, or an object with a
  // method Compare, and returns a value below, equal to or above 0.
  template <class S, class C>
  static ElementOf<const S> MaxOrDefault(const S& a_sequence, const C& a_comparison, ElementOf<const S> a_default) {
    return Extreme(a_sequence, a_comparison, std::move(a_default), [](int32_t a_order) { return a_order > 0; });
  }
  template <class S>
  static ElementOf<const S> MaxOrDefault(const S& a_sequence, ElementOf<const S> a_default) {
    return MaxOrDefault(a_sequence, &Compare<ElementOf<const S>>, std::move(a_default));
  }
  template <class S, class C>
  static ElementOf<const S> MinOrDefault(const S& a_sequence, const C& a_comparison, ElementOf<const S> a_default) {
    return Extreme(a_sequence, a_comparison, std::move(a_default), [](int32_t a_order) { return a_order < 0; });
  }
  template <class S>
  static ElementOf<const S> MinOrDefault(const S& a_sequence, ElementOf<const S> a_default) {
    return MinOrDefault(a_sequence, &Compare<ElementOf<const S>>, std::move(a_default));
  }

 private:
  // Each call returns the address of the next element, and null at the end.
  template <class C>
  static auto Walk(const C& a_container) {
    using Position = decltype(std::begin(a_container));
    return [container = &a_container, position = std::optional<Position>()]() mutable {
      if (position) {
        ++*position;
      } else {
        position.emplace(std::begin(*container));
      }
      return *position != std::end(*container) ? &**position : nullptr;
    };
  }

  template <class S, class C, class B>
  static ElementOf<const S> Extreme(const S& a_sequence, const C& a_comparison, ElementOf<const S> a_default,
                                    B a_isBetter) {
    if constexpr (!std::invocable<const C&, ElementOf<const S>, ElementOf<const S>>) {
      const auto* comparer = PointerTo(a_comparison);
      if (!comparer) return a_default;
      const auto compare = [comparer](const auto& a, const auto& b) { return comparer->Compare(a, b); };
      return Extreme(a_sequence, compare, std::move(a_default), a_isBetter);
    } else {
      const auto* sequence = PointerTo(a_sequence);
      if (!sequence || IsNullFunction(a_comparison)) return a_default;
      std::optional<ElementOf<const S>> best;
      for (const auto& element : *sequence) {
        if (!best || a_isBetter(a_comparison(element, *best))) best = element;
      }
      return best ? *std::move(best) : std::move(a_default);
    }
  }
};

}  // namespace qorv
