/*
 * Works out which CSS properties apply to an element. OfChild copies the parent's style, resets
 * what isn't inherited, then passes the attributes and after them the style="..." declarations to
 * Set, where later values replace earlier ones. Set finds the field in PROPERTIES, or notes advice
 * for an effect that can't be drawn. The values remain views into the pugixml document, which must
 * outlive the styles.
 */
#include "engine/render/SvgStyle.h"

#include "engine/core/Text.h"
#include "engine/render/SvgValues.h"

namespace {

constexpr std::pair<std::string_view, std::string_view SvgStyle::*> PROPERTIES[] = {
    {"fill", &SvgStyle::fill},
    {"fill-opacity", &SvgStyle::fillOpacity},
    {"fill-rule", &SvgStyle::fillRule},
    {"color", &SvgStyle::color},
    {"visibility", &SvgStyle::visibility},
    {"stroke", &SvgStyle::stroke},
    {"stroke-width", &SvgStyle::strokeWidth},
    {"stroke-opacity", &SvgStyle::strokeOpacity},
    {"opacity", &SvgStyle::opacity},
    {"display", &SvgStyle::display},
};

struct Effect {
    std::string_view property, harmless;  // the value that changes nothing
    std::string_view advice;
};
constexpr Effect UNSUPPORTED_EFFECTS[] = {
    {"filter", "none", "has a filter, such as a blur: remove it"},
    {"mask", "none", "has a mask: remove it, and cut the shapes themselves"},
    {"clip-path", "none", "is clipped: release the clip, and cut the shapes themselves"},
    {"mix-blend-mode", "normal", "has a blend mode: set it to Normal"},
    {"marker", "none", "has markers, such as arrowheads: convert them to paths"},
    {"marker-start", "none", "has markers, such as arrowheads: convert them to paths"},
    {"marker-mid", "none", "has markers, such as arrowheads: convert them to paths"},
    {"marker-end", "none", "has markers, such as arrowheads: convert them to paths"},
    {"transform", "none", "has a transform in its style: write it as an attribute"},
    {"transform-origin", "0 0", "has a transform-origin: use a transform without one"},
};

// An empty value leaves the field as it was. Names in neither table are ignored.
void Set(SvgStyle& style, const SvgStyle& parent, std::string_view name, std::string_view value) {
    if (value.empty()) return;
    for (const auto& [property, member] : PROPERTIES) {
        if (!EqualsIgnoringCase(name, property)) continue;
        // "inherit" reads from the parent and not from `style`, which may already have been
        // changed by an attribute. It also works for opacity and display, which OfChild resets.
        style.*member = EqualsIgnoringCase(value, "inherit") ? parent.*member : value;
        return;
    }
    for (const Effect& effect : UNSUPPORTED_EFFECTS) {
        if (!EqualsIgnoringCase(name, effect.property)) continue;
        if (!EqualsIgnoringCase(value, effect.harmless))
            style.unsupported = effect.advice;
        else if (style.unsupported == effect.advice)
            style.unsupported = {};
    }
}

}  // namespace

SvgStyle SvgStyle::OfChild(pugi::xml_node element) const {
    SvgStyle child = *this;
    // These belong to one element only and must not pass from parent to child.
    child.opacity = "1";
    child.display = "inline";
    child.unsupported = {};
    std::string_view css;
    for (const pugi::xml_attribute attribute : element.attributes()) {
        const std::string_view name = attribute.name(), value = attribute.value();
        // Kept until all attributes are done, so that it overrides them wherever it stands in the
        // element.
        if (name == "style")
            css = value;
        else if (name != "transform")
            Set(child, *this, name, Trim(value));
    }
    if (css.find("/*") != std::string_view::npos) child.unsupported = "has a comment in its style: remove it";
    if (css.starts_with("&"))  // pugixml doesn't read the entities that a DOCTYPE declares
        child.unsupported =
            "has its style in an entity, which can't be read: save colours as attributes instead";
    for (const bool isImportant : {false, true}) {  // "fill: red !important" also overrides what follows it
        for (std::string_view rest = css; !rest.empty();) {
            // Without a semicolon this takes all that is left, and the std::min below stops at the
            // end of the text.
            const std::string_view declaration = rest.substr(0, rest.find(';'));
            rest.remove_prefix(std::min(declaration.size() + 1, rest.size()));
            const std::size_t colon = declaration.find(':');
            if (colon == std::string_view::npos) continue;
            std::string_view value = declaration.substr(colon + 1);
            // For "fill: red !important; fill: blue" the first pass sets blue and the second sets
            // red. The mark is cut off before the value is stored.
            const std::size_t mark = value.find('!');
            if ((mark != std::string_view::npos) == isImportant)
                Set(child, *this, Trim(declaration.substr(0, colon)), Trim(value.substr(0, mark)));
        }
    }
    return child;
}

// Leans towards true: only a value that is read and found invisible gives false. The element's own
// opacity and display aren't considered.
bool SvgStyle::HasStroke() const {
    // "none" is read as a colour with zero alpha. Paint that isn't a plain colour, such as
    // "url(#a)", gives no value and counts as visible.
    const std::optional<Color> ink = ParseSvgColor(stroke);
    if (ink && ink->a == 0) return false;
    float width = 1;
    std::string_view widthText = strokeWidth;
    // Consumes a copy, so the stored text stays whole. If there is no number, `width` keeps its 1.
    TakeSvgNumber(widthText, width);
    // An opacity that can't be read is an empty optional, which is unequal to 0 and so counts as
    // visible.
    return width > 0 && ParseSvgOpacity(strokeOpacity) != 0.f;
}
