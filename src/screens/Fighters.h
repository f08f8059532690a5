#pragma once
// The cast on the screens: living puppets, portraits and names.

#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Graphic.h"

enum class CharacterNameType : int;

namespace Fighters {
// In an element that a layout keeps free for one.
void Show(Skeleton& puppet, CharacterNameType who, const std::string& animation);
// The same, with what he throws in his hand.
void ShowArmed(Skeleton& puppet, CharacterNameType who, const std::string& animation);
// "select_main_1" or "select_main_2", and the like; never the same twice running, so that neighbours differ.
std::string Either(std::string_view animation);
std::string Bow();  // one of the five ways to take one
void ShowHead(Image& image, CharacterNameType who);
void ShowWhole(Image& image, CharacterNameType who);  // on the lower edge
// Keys of texts.
std::string Name(CharacterNameType who);
std::string ShortName(CharacterNameType who);
}  // namespace Fighters
