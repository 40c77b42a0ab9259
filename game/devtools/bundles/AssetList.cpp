/*
 * Writes a list of bundles as XML and reads it back. Deserialize checks the bytes, XmlReader makes
 * a tree of Elements from them, and ToAsset picks the known fields out of each child of the root.
 * The reader moves forward through one view, _left, cutting off what it has read, and broken XML
 * ends in an exception from Need.
 */
#include "game/devtools/bundles/AssetList.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>
#include <utility>

using engine::ReplaceAll;

namespace devtools {

namespace {

constexpr std::pair<std::string_view, char32_t> entities[] = {
    {"amp", U'&'}, {"lt", U'<'}, {"gt", U'>'}, {"quot", U'"'}, {"apos", U'\''}};

struct Element {
    std::string name;
    std::string text = {}; // of its own, without that of its children
    std::vector<Element> children = {};
};

// Reads elements, their texts and nothing else: attributes are skipped, and definitions are refused.
class XmlReader {
public:
    // Keeps a view and no copy, so the text has to outlive the reader. The Elements own their
    // strings and may outlive both.
    explicit XmlReader(std::string_view xml) : _left(xml) {}

    Element ReadDocument() {
        Skip("\xEF\xBB\xBF"); // the mark that some editors put in front
        SkipRemarks();
        Element root = ReadElement(0);
        SkipRemarks();
        Need(_left.empty(), "something stands behind its end");
        return root;
    }

private:
    static void Need(bool isFine, const char* problem) {
        if (!isFine) {
            throw std::invalid_argument(std::string("The list can't be read: ") + problem + ".");
        }
    }

    // Moves on only when the word is there, so callers can try one word after another at the same
    // place.
    bool Skip(std::string_view word) {
        const bool isThere = _left.starts_with(word);
        _left.remove_prefix(isThere ? word.size() : 0);
        return isThere;
    }

    // Gives what stands before the end mark and removes the mark as well.
    std::string_view TakeUntil(std::string_view end) {
        const std::size_t place = _left.find(end);
        Need(place != std::string_view::npos, "it ends too early");
        const std::string_view taken = _left.substr(0, place);
        _left.remove_prefix(place + end.size());
        return taken;
    }

    // Blanks, comments and the line that says "xml".
    void SkipRemarks() {
        // With nothing but blanks left the search gives npos, which min turns into the whole rest.
        // data() merely makes the condition true, even for an empty comment; a missing end throws.
        do {
            _left.remove_prefix(std::min(_left.find_first_not_of(" \t\r\n"), _left.size()));
        } while ((Skip("<!--") && TakeUntil("-->").data()) || (Skip("<?") && TakeUntil("?>").data()));
    }

    Element ReadElement(int depth) {
        constexpr int deepest = 8;
        // The root has depth 0, so eight levels are read and a ninth is refused. This bounds the
        // recursion, whatever the document holds.
        Need(depth < deepest, "it is nested too deeply");
        // Refusing "<!" keeps out DOCTYPE, and with it definitions of entities; CDATA is refused
        // too.
        Need(Skip("<") && !_left.starts_with('!'), "there is no element where one belongs");
        std::string_view tag = TakeUntil(">");
        const bool isEmpty = tag.ends_with('/');
        tag.remove_suffix(isEmpty ? 1 : 0);
        // For "Link a='1'/" the slash is gone by now and the name ends at the blank: "Link".
        // Without a blank, npos takes the whole tag.
        Element element{.name = std::string(tag.substr(0, tag.find_first_of(" \t\r\n")))};
        // The order matters, as all three marks begin with "<": the end tag is tried first, then a
        // comment, and what is left is a child.
        while (!isEmpty && !Skip("</")) {
            if (Skip("<!--")) {
                TakeUntil("-->");
            } else if (_left.starts_with('<')) {
                element.children.push_back(ReadElement(depth + 1));
            } else {
                ReadText(element.text);
            }
        }
        Need(isEmpty || engine::Trim(TakeUntil(">")) == element.name, "an element ends under another name");
        return element;
    }

    void ReadText(std::string& text) {
        // Takes one stretch and at most one entity; ReadElement calls again for the rest.
        // "a&amp;b" takes two calls, the first giving "a&" and the second "b".
        const std::size_t end = std::min(_left.find_first_of("<&"), _left.size());
        text += _left.substr(0, end);
        _left.remove_prefix(end);
        Need(!_left.empty(), "it ends too early");
        if (Skip("&")) {
            engine::AppendCharacter(text, ReadEntity(TakeUntil(";")));
        }
    }

    static char32_t ReadEntity(std::string_view name) {
        const auto* const known = std::ranges::find(entities, name, &std::pair<std::string_view, char32_t>::first);
        if (known != std::end(entities)) {
            return known->second;
        }
        const bool isHex = name.starts_with("#x");
        std::uint32_t number = 0;
        // "#65" skips one character and "#x41" two, and both give 65, the letter A. min keeps the
        // start inside an empty name.
        const char* const start = name.data() + std::min<std::size_t>(isHex ? 2 : 1, name.size());
        const char* const end = name.data() + name.size();
        const bool isNumber = name.starts_with('#') && std::from_chars(start, end, number, isHex ? 16 : 10).ptr == end;
        // A lone "#" or a number too big for 32 bits leaves number at 0, which is refused here for
        // being below the blank.
        Need(isNumber && number >= ' ' && number <= 0x10FFFF, "it has an unknown entity");
        return number;
    }

    std::string_view _left;
};

AssetType ToAsset(const Element& element) {
    AssetType asset;
    for (const Element& field : element.children) {
        if (field.name == "Link") {
            asset.link = field.text;
        } else if (field.name == "Version") {
            // Text that doesn't begin with a number leaves the version at 0 and throws nothing.
            std::from_chars(field.text.data(), field.text.data() + field.text.size(), asset.version);
        } else if (field.name == "ChangeLog") {
            asset.changes = field.text;
        } else if (field.name == "Label") {
            asset.label = field.text;
        }
    }
    return asset;
}

std::string Escape(std::string text) {
    // The innermost call runs first, and it has to be "&": done later, it would turn "&lt;" into
    // "&amp;lt;".
    return ReplaceAll(ReplaceAll(ReplaceAll(std::move(text), "&", "&amp;"), "<", "&lt;"), ">", "&gt;");
}

} // namespace

std::string Serialize(const std::vector<AssetType>& list) {
    // The line breaks and indents between items become text of the root when read back, and
    // Deserialize doesn't use that.
    std::string xml = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<ArrayOfAssetItem>\n";
    for (const AssetType& asset : list) {
        xml += "  <AssetItem><Link>" + Escape(asset.link) + "</Link><Version>" + std::to_string(asset.version) +
               "</Version><ChangeLog>" + Escape(asset.changes) + "</ChangeLog><Label>" + Escape(asset.label) +
               "</Label></AssetItem>\n";
    }
    return xml + "</ArrayOfAssetItem>\n";
}

std::vector<AssetType> Deserialize(std::string_view xml) {
    if (!engine::IsUtf8(xml)) {
        throw std::invalid_argument("The list is no text.");
    }
    constexpr std::size_t mostBundles = 200;
    std::vector<AssetType> list;
    // Neither the root's name nor its children's are checked: each child makes an entry, with
    // defaults for fields it lacks.
    for (const Element& element : XmlReader(xml).ReadDocument().children) {
        list.push_back(ToAsset(element));
        if (list.size() > mostBundles) {
            throw std::invalid_argument("The list has more than " + std::to_string(mostBundles) + " bundles.");
        }
    }
    return list;
}

} // namespace devtools
