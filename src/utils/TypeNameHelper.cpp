/*
 * Turns the name of a C++ type into a readable one. GetTypeDisplayName first shortens the standard
 * names, then writes namespaces with dots or has WithoutNamespaces cut them off.
 */
#include "utils/TypeNameHelper.h"

#include "engine/core/Class.h"

// "shop::Table" becomes "Table", also inside of "<...>".
static std::string WithoutNamespaces(std::string_view name) {
    std::string simple;
    std::size_t word = 0;  // where the last name began
    for (std::size_t i = 0; i < name.size(); ++i) {
        if (name.substr(i, 2) == "::") {
            // Drops the namespace copied since the word began: in "Table<shop::Item>" the word
            // begins at 6, so "Table<" remains.
            simple.resize(word);
            ++i;
            continue;
        }
        simple += name[i];
        if (std::string_view("<, ").find(name[i]) != std::string_view::npos) word = simple.size();
    }
    return simple;
}

std::string TypeNameHelper::GetTypeDisplayName(const std::type_info& type, bool fullName) {
    // The order matters: the long name of std::string contains " >", so it must be replaced before
    // the last entry changes that.
    static const std::pair<const char*, const char*> SHORT[] = {
        {"std::__cxx11::basic_string<char, std::char_traits<char>, std::allocator<char> >", "string"},
        {"unsigned char", "byte"},
        {"signed char", "sbyte"},
        {"unsigned short", "ushort"},
        {"unsigned int", "uint"},
        {"unsigned long", "ulong"},
        {" >", ">"}};
    std::string name = ClassInfo::NameOf(type);
    for (const auto& [from, to] : SHORT) name = Replaced(name, from, to);
    return fullName ? Replaced(name, "::", ".") : WithoutNamespaces(name);
}
