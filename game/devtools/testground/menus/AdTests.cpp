// Pages for services: advertisements, reports, and the words that names may not hold.

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/ui/Controls.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/IAnalyticsManager.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/menus/JsonWordImporter.h"
#include "game/services/ads/AdButtonLooks.h"
#include "game/services/ads/AdController.h"
#include "game/services/ads/WatchAdButtons.h"
#include "game/ui/Theme.h"

using namespace engine;
using services::AdController;
using services::RewardGiven;

namespace devtools {

namespace {

// Red until an advertisement was watched to its end, then green.
class WatchAdButtonTester : public Component {
    COMPONENT(WatchAdButtonTester, Component)

private:
    void WhenStarted() {
        // The panel's own buttons and texts aren't used here: the button and the spot go straight
        // into its column.
        SceneObject& column = TesterPanel::Add(GetObject()).GetColumn();
        auto& watchAdButton = services::AddWatchAdButton(column, "Watch", RewardGiven::AdJob);
        Image& image = column.AddChild("Spot").AddComponent<Image>();
        image.GetObject().AddComponent<LayoutElement>().preferredSize.y = 24.0f;
        image.SetColor({1, 0, 0, 1});
        // The lambda holds the image by reference, so it is meant to run only while the image
        // lives. The image is also named as the listener.
        watchAdButton.OnAdWatchedEvent.Add(&image, [&image] { image.SetColor({0, 1, 0, 1}); });
    }
};

// Shows an advertisement of either kind and says how it ended. The callbacks only write _result;
// the panel reads it each frame, so nobody has to tell the label of a change.
class AdsScriptTester : public Component {
    COMPONENT(AdsScriptTester, Component)

private:
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        // Holds a Ref in place of a bare pointer to the page. Each callback takes its own copy, so
        // it can still be called long after WhenStarted has returned.
        const auto say = [page = Ref(this)](const char* result) {
            if (page) { // it may be closed before the advertisement ends
                page->_result = result;
            }
        };
        panel.AddButton("One that pays", this, [say] {
            // The first callback is for a reward, the second for none, so the two results can be
            // told apart.
            AdController::Instance()->ShowRewardAd(
                RewardGiven::AdJob, [say](RewardGiven) { say("Paid"); }, [say] { say("Not paid"); });
        });
        panel.AddButton("One between two rides", this, [say] {
            // There is a single callback here, so one text has to stand for both outcomes.
            AdController::Instance()->ShowInterstitial(RewardGiven::TripStartInterstitial,
                                                       [say](RewardGiven) { say("Shown, or held back"); });
        });
        panel.Say([this] { return _result; });
    }

    std::string _result = "None yet"; // made at run time
};

// Shows the answer of "services.show" as it was when the page opened, and logs an event on demand.
// The event is then read back from the event file, so the label shows what was really written and
// not what was sent.
class PluginTester : public Component {
    COMPONENT(PluginTester, Component)

private:
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Log an event", this, &PluginTester::LogEvent);
        panel.AddText(RunCommand("services.show"));
        // Empty until the first click; LogEvent needs this label, so it is made here along with
        // the button.
        _report = &panel.AddText("");
    }

    void LogEvent() {
        analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::CustomEventArgs::Log({"plugin_tester"}));
        // The data folder is asked for at each click, which gives the copy's folder while a page
        // is open. A file that can't be read counts as empty text.
        const std::string reports = Files::Read(Files::GetDataFolder() / "events.jsonl").value_or("");
        // The last line is the newest event. Trim comes first, because a line break at the end
        // would otherwise leave an empty last piece. A space after each comma turns "a,b" into "a,
        // b".
        _report->SetText(ReplaceAll(Split(Trim(reports), '\n').back(), ",", ", "));
    }

    Ref<Label> _report; // as it was written
};

// Lets words be imported from a file whose path is typed in. The importer is a component on the
// tester's own object, and the field, the button and the text all work on that one.
class WordFilterTester : public Component {
    COMPONENT(WordFilterTester, Component)

private:
    void WhenStarted() {
        JsonWordImporter& importer = GetObject().AddComponent<JsonWordImporter>();
        TesterPanel& panel = TesterPanel::Add(GetObject());
        InputField& path = ui::AddInputField(panel.GetColumn(), "a file with \"words\"");
        path.SetText(importer.jsonFilePath);
        // Each change goes straight into the importer, so the button needs no argument: it reads
        // the path that stands there when it is pressed.
        path.OnChanged.Add(&importer, [&importer](const std::string& text) { importer.jsonFilePath = text; });
        panel.AddButton("Copy Word From JSON", &importer, &JsonWordImporter::CopyWordsFromJsonFile);
        // The size is asked for each frame, so the number follows an import by itself.
        panel.Say([&importer] { return Format("Words: {0}", importer.wordFilterSO->curseWord.size()); });
    }
};

COMPONENT_CODE(WatchAdButtonTester)
COMPONENT_CODE(AdsScriptTester)
COMPONENT_CODE(PluginTester)
COMPONENT_CODE(WordFilterTester)

const TestPages pages = {
    {"watch ad button", TestBase::Menu, "a spot that an advertisement turns green", &AddTester<WatchAdButtonTester>},
    {"advertisements", TestBase::Menu, "of both kinds", &AddTester<AdsScriptTester>},
    {"plugins", TestBase::Menu, "the services that run, and an event for the reports", &AddTester<PluginTester>},
    {"word filter", TestBase::Menu, "takes more words from a file", &AddTester<WordFilterTester>},
};

} // namespace

} // namespace devtools
