#pragma once
// Shows fighters on screens: animated figures, portraits and names.

#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Graphic.h"

enum class CharacterNameType : int;

namespace Fighters {
// Plays a fighter's animation in a skeleton element of a layout.
void Show(Skeleton& puppet, CharacterNameType who, const std::string& animation);
// The same, with the fighter's weapon in his hand.
void ShowArmed(Skeleton& puppet, CharacterNameType who, const std::string& animation);
// Appends "_1" or "_2" to the animation's name, alternately, so that neighbours on a screen differ.
std::string AlternateAnimation(std::string_view animation);
std::string Bow();  // returns the name of a random animation in which the fighter bows
void ShowHead(Image& image, CharacterNameType who);
void ShowFullBody(Image& image, CharacterNameType who);  // the figure stands on the image's lower edge
// Localisation keys.
std::string Name(CharacterNameType who);
std::string ShortName(CharacterNameType who);
}  // namespace Fighters
