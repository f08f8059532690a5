#pragma once
// Helpers for lists and sets. An IndexSource returns a random index in [min, max); the default one uses the
// random generator for gameplay.

#include <algorithm>
#include <array>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Random.h"
#include "engine/core/Ref.h"
#include "utils/CustomDebug.h"

template <class Sequence>
using ElementOf = std::decay_t<decltype(*std::begin(std::declval<Sequence&>()))>;

namespace NumericExtension {
// Compares with min first, so min may be greater than max.
template <class T>
T Clamp(const T& value, const T& min, const T& max) {
    return value < min ? min : value <= max ? value : max;
}
}  // namespace NumericExtension

namespace ArrayExtension {

using IndexSource = std::function<int(int min, int max)>;
inline int RandomIndex(int min, int max) {
    return Random().Integer(min, max);
}

// These return a default value if the list is empty. RandomObject then draws no random number.
template <class List>
ElementOf<List> RandomObject(const List& list, const IndexSource& source = RandomIndex) {
    return list.empty() ? ElementOf<List>{} : list[std::size_t(source(0, int(list.size())))];
}
template <class List>
ElementOf<List> FirstObject(const List& list) {
    return list.empty() ? ElementOf<List>{} : list.front();
}
template <class List>
ElementOf<List> LastObject(const List& list) {
    return list.empty() ? ElementOf<List>{} : list.back();
}

template <class List>
void Shuffle(List& list, const IndexSource& source = RandomIndex) {
    for (int left = int(list.size()); left > 1; --left)
        std::swap(list[std::size_t(source(0, left))], list[std::size_t(left - 1)]);
}
// Returns wantedCount different elements in random order: at least one, at most all.
template <class Sequence>
std::vector<ElementOf<Sequence>> RandomObjects(const Sequence& sequence, int wantedCount) {
    std::vector<ElementOf<Sequence>> all(std::begin(sequence), std::end(sequence));
    Shuffle(all);
    if (all.size() > std::size_t(std::max(wantedCount, 1))) all.resize(std::size_t(std::max(wantedCount, 1)));
    return all;
}

template <class Sequence, class T>
bool Contains(const Sequence& sequence, const T& element) {
    return std::find(std::begin(sequence), std::end(sequence), element) != std::end(sequence);
}
// Clamps the index to the list's range. False if the list already contains the element.
template <class T>
bool InsertExclusive(std::vector<T>& list, int index, const std::type_identity_t<T>& element) {
    if (Contains(list, element)) return false;
    list.insert(list.begin() + NumericExtension::Clamp(index, 0, int(list.size())), element);
    return true;
}
template <class T>
bool AddExclusive(std::vector<T>& list, const std::type_identity_t<T>& element) {
    return InsertExclusive(list, int(list.size()), element);
}
template <class T, class Sequence>
void AddRangeExclusive(std::vector<T>& list, const Sequence& elements) {
    for (const auto& element : elements) AddExclusive(list, element);
}

// For references to objects that may have been destroyed. ArrayContains never finds such an object; for
// ArrayEqual, such an object in `a` equals any element of `b`.
template <class T>
bool ArrayContains(const std::vector<Ref<T>>& list, const std::type_identity_t<Ref<T>>& object) {
    return object && Contains(list, object);
}
template <class T>
bool ArrayEqual(const std::vector<Ref<T>>& a, const std::vector<Ref<T>>& b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](const Ref<T>& one, const Ref<T>& other) { return !one || one == other; });
}

// Returns the elements that are only in `a`, then those that are only in `b`.
template <class T>
std::vector<T> Diff(const std::vector<T>& a, const std::vector<T>& b) {
    std::vector<T> difference;
    for (const auto& [own, other] : {std::pair(&a, &b), std::pair(&b, &a)})
        for (const T& element : *own)
            if (!Contains(*other, element)) difference.push_back(element);
    return difference;
}

// Replaces the content by desiredLength default values. Does nothing if the length is right or, with
// isAtLeast, greater.
template <class T>
std::vector<T>& EnsureLength(std::vector<T>& array, int desiredLength, bool isAtLeast) {
    const int length = int(array.size());
    if (length != desiredLength && !(isAtLeast && length > desiredLength))
        array.assign(std::size_t(desiredLength), T{});
    return array;
}
template <class T>
std::vector<T>& RemoveAt(std::vector<T>& array, int index) {
    if (index >= 0 && index < int(array.size())) array.erase(array.begin() + index);
    return array;
}

// In the functions below, `source` is a value, a function, or a function of the index; in a grid, of both
// indices.
template <class Source, class... Index>
decltype(auto) FilledFrom(Source& source, Index... index) {
    if constexpr (std::is_invocable_v<Source&, Index...>)
        return source(index...);
    else if constexpr (std::is_invocable_v<Source&>)
        return source();
    else
        return (source);
}
template <class T, class Source>
std::vector<T>& FillWith(std::vector<T>& array, Source source) {
    for (std::size_t i = 0; i < array.size(); ++i) array[i] = FilledFrom(source, int(i));
    return array;
}
template <class T, class Source>
std::vector<std::vector<T>>& FillWith(std::vector<std::vector<T>>& grid, Source source) {
    for (std::size_t j = 0; !grid.empty() && j < grid[0].size(); ++j)
        for (std::size_t i = 0; i < grid.size(); ++i) grid[i][j] = FilledFrom(source, int(i), int(j));
    return grid;
}
template <class List, class Source>
List& InitWith(List& list, Source source, int count) {
    list.clear();
    for (int i = 0; i < count; ++i) list.insert(list.end(), FilledFrom(source, i));
    return list;
}

// Calls `stop` for each element until it returns true.
template <class Sequence, class Stop>
void ForEach(const Sequence& sequence, Stop stop) {
    for (const auto& element : sequence)
        if (stop(element)) return;
}

}  // namespace ArrayExtension

namespace ArrayHelper {

template <class T>
T& AddArrayElement(std::vector<T>& array, std::type_identity_t<T> element = {}) {
    return array.emplace_back(std::move(element));
}
template <class T>
void DeleteArrayElement(std::vector<T>& array, int index) {
    if (index < 0 || index >= int(array.size()))
        CustomDebug::LogWarning("invalid index in DeleteArrayElement: " + ToText(index));
    ArrayExtension::RemoveAt(array, index);
}

}  // namespace ArrayHelper

// Uses a list as a queue. Peek and Dequeue throw if it is empty.
namespace ListExtensions {

template <class T>
void Enqueue(std::vector<T>& list, std::type_identity_t<T> item) {
    list.push_back(std::move(item));
}
template <class T>
const T& Peek(const std::vector<T>& list) {
    return list.at(0);
}
template <class T>
T Dequeue(std::vector<T>& list) {
    T first = std::move(list.at(0));
    list.erase(list.begin());
    return first;
}
template <class Container>
bool IsNullOrEmpty(const Container& container) {
    return std::empty(container);
}
template <class List>
ElementOf<List> First(const List& list) {
    return ArrayExtension::FirstObject(list);
}
template <class List>
ElementOf<List> Last(const List& list) {
    return ArrayExtension::LastObject(list);
}

}  // namespace ListExtensions

namespace LinkedListExtensions {

using ListExtensions::IsNullOrEmpty;
template <class List, class Sequence>
void AddRangeAsLast(List& list, const Sequence& elements) {
    list.insert(list.end(), std::begin(elements), std::end(elements));
}

}  // namespace LinkedListExtensions

// A set ignores duplicates by itself, so these functions don't check for them.
namespace HashSetExtensions {

using ListExtensions::IsNullOrEmpty;
template <class Set, class T>
void AddIfNotContains(Set& set, const T& item) {
    set.insert(item);
}
template <class Set, class Sequence>
void AddRange(Set& set, const Sequence& items) {
    set.insert(std::begin(items), std::end(items));
}
template <class Set, class Sequence>
void AddRangeIfNotContains(Set& set, const Sequence& items) {
    AddRange(set, items);
}
// Returns the element at this index in iteration order, or a default value if the index is out of range.
template <class Set>
ElementOf<Set> ItemAtIndexLinear(const Set& set, int index) {
    return index < 0 || index >= int(set.size()) ? ElementOf<Set>{} : *std::next(set.begin(), index);
}

}  // namespace HashSetExtensions

namespace BaseExtension {

// Returns all values of the enum in ascending order, but negative ones last.
template <NamedEnum E>
std::vector<E> GetEnumValues() {
    std::vector<E> values = AllOf<E>();
    std::stable_sort(values.begin(), values.end(), [](E a, E b) { return unsigned(a) < unsigned(b); });
    return values;
}

// Two to four numbers, separated by dots. Missing ones are -1, so that 1.2 comes before 1.2.0.
using Version = std::array<int, 4>;
Version ToVersion(std::string_view text);  // throws if the text isn't such a version

}  // namespace BaseExtension
