// Whatever the records of a company say, there is a company to play with at the next start.

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/garage/record/NotificationSaveData.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/jobs/records/SpecialJobSaveData.h"
#include "game/world/routes/RouteSaveData.h"
#include "tests/game/menus/MenuTest.h"

#include <cstring>

using namespace player;
using garage::GarageSaveData;

namespace menus {
namespace {

// Puts values into a record that no game writes there.
class Spoiler {
public:
    // All draws come from this one generator, so what a seed spoils depends also on the order of
    // the Spoil calls and on the records' fields. Adding a field or moving a call gives the same
    // seed other damage.
    explicit Spoiler(std::uint64_t seed) : _random(seed) {}

    // Alters the live instance in place and then saves it, so that the damage is in the stored
    // record before the test calls Restart.
    template <class Record>
    void Spoil() {
        SpoilFields(Record::GetRecordInfo(), Record::Instance().get());
        Record::Save();
    }

private:
    bool IsChosen() { return _random.Value() < 0.2f; }

    // Takes turns with SpoilValue: a field that is itself a record comes back here with its own
    // field list, so nesting of any depth is reached.
    void SpoilFields(const RecordInfo& info, void* record) {
        info.VisitFields(record, [this](const Field& field, void* value) { SpoilValue(*field.type, value); });
    }

    // Walks a value by its described kind, without knowing its C++ type. Records and arrays are
    // not drawn for themselves, only what is in them.
    void SpoilValue(const ValueInfo& type, void* value) {
        switch (type.kind) {
        case ValueKind::Record:
            return SpoilFields(type.record(), value);
        case ValueKind::List:
        case ValueKind::Optional:
        case ValueKind::Shared:
            // Resizing comes before the walk below, so getCount sees the new size, and elements
            // that were just made can be spoilt too. An emptied container has nothing left to
            // visit.
            if (IsChosen()) {
                type.resize(value, _random.Range(0, 2));
            }
            [[fallthrough]];
        case ValueKind::Array:
            for (std::size_t i = 0; i < type.getCount(value); ++i) {
                SpoilValue(*type.element, type.getElement(value, i));
            }
            return;
        case ValueKind::Int:
        case ValueKind::Enum:
            if (IsChosen()) {
                // Filling all bytes works for a whole number of any width. In four bytes, 0x7F
                // gives 0x7F7F7F7F, which is 2139062143; in one byte it gives 127. An enum gets
                // numbers that need not belong to any of its names.
                std::memset(value, _random.Range(0, 2) == 0 ? 0xFF : 0x7F, type.size); // -1, or a great deal
            }
            return;
        case ValueKind::Float:
            if (IsChosen()) {
                // Comparisons such as less or greater are false for a NaN, so it slips past a
                // plain range check, while -1e30 is a proper number that still fits into a float.
                const double number = _random.Range(0, 2) == 0 ? std::nan("") : -1e30;
                // The size alone tells float from double here. The cast picks the instance of Put
                // that writes four bytes, without which eight would run over into the next field.
                type.size == 4 ? Put(value, static_cast<float>(number)) : Put(value, number);
            }
            return;
        case ValueKind::Text:
            if (IsChosen()) {
                *static_cast<std::string*>(value) = _random.Range(0, 2) == 0 ? "" : std::string(3000, '?');
            }
            return;
        // Kinds not named above keep their values.
        default:
            return;
        }
    }

    // Writes sizeof(T) bytes, so T must be as wide as the field at that place.
    template <class T>
    static void Put(void* place, T number) {
        std::memcpy(place, &number, sizeof(number));
    }

    Random _random;
};

} // namespace

class SpoiltRecords : public MenuTest {
protected:
    // Somebody who has a bus, and who left a ride.
    static void FoundCompany() {
        StartAnew();
        career::PreparePlayer();
        company::PrepareCompany();
        Ref<garage::VehicleSO> model;
        // The model is handed back through the last argument and used at once, so this bus has to
        // be in the truck list.
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::KARO_Deluxe, model);
        std::string id;
        GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), id);
        company::EmployeeSaveData::Hire(company::EmployeeID::Kavya);
        OpenMenu();
        const auto left = std::make_shared<gameflow::CheckPointSaveDataItem>();
        left->isSaveDataAvailable = left->hasCheckPointPose = true;
        left->saveVersion = gameflow::CheckPointSaveDataItem::currentVersion;
        // The ride gets its own copy of the job, and front() needs at least one quick job on the
        // board by now. Nothing here saves the ride; that happens when its record is spoilt.
        left->job = std::make_shared<jobs::JobLevelData>(jobs::JobSaveData::Instance()->quickJobsData.front());
        gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem = left;
    }

    // Looks only behind those buttons that are there, as spoilt records may have cost the company
    // its bus. The job board is demanded in any case, and the tabs end with the quick jobs, where
    // the test goes on to take one.
    static void LookEverywhere() {
        for (const char* words : {"My buses", "Buy a bus", "Jobs"}) {
            if (Sees(words)) {
                Tap(words);
                PressBack();
                if (!Sees("Jobs")) { // without a bus the way back from a question leads to the job board
                    PressBack();
                }
            }
        }
        Tap("Jobs");
        for (const char* tab : {"Contracts", "Drivers", "Quick jobs"}) {
            Tap(tab);
        }
    }
};

TEST_F(SpoiltRecords, LeaveACompanyToPlayWith) {
    gameflow::Greetings::RemoveAll();
    // Each round founds its company anew, so damage does not add up from seed to seed.
    for (int seed = 1; seed <= 8; ++seed) {
        SCOPED_TRACE(seed);
        FoundCompany();
        Spoiler spoiler(static_cast<std::uint64_t>(seed));
        spoiler.Spoil<career::PlayerData>();
        spoiler.Spoil<career::PlayerStatsData>();
        spoiler.Spoil<career::DriveDistanceSaveData>();
        spoiler.Spoil<career::MilestoneData>();
        spoiler.Spoil<career::StatePermitData>();
        spoiler.Spoil<company::HeadQuartersSaveData>();
        spoiler.Spoil<company::EmployeeSaveData>();
        spoiler.Spoil<GarageSaveData>();
        spoiler.Spoil<garage::NotificationSaveData>();
        spoiler.Spoil<jobs::JobSaveData>();
        spoiler.Spoil<jobs::SpecialJobSaveData>();
        spoiler.Spoil<world::RouteSaveData>();
        spoiler.Spoil<gameflow::CheckPointSaveData>();
        spoiler.Spoil<foundation::SettingsSaveData>();
        Restart();

        // Made after Restart and before the menu opens, because the check at the end is about what
        // the menu and the way to the ride log.
        const LogRecorder log;
        OpenMenu();
        // A spoilt ride may be dropped, and then there is no such button. If it is offered, there
        // must be something to tell about it.
        if (Sees("Back to your ride")) {
            EXPECT_TRUE(gameflow::JobHandOver::DescribeLeftRide(*gameflow::GameData::Load()));
        }
        LookEverywhere();
        Tap("Take Job");
        if (Sees("Drive Another One?")) { // the left ride has survived
            Tap("Drive");
        }
        EXPECT_TRUE(gameflow::BundleSceneLoader::GetInstance()->IsLoadingScreenOpen());
        // Warnings are allowed, as a mended record may well be worth one; an error fails the round
        // and shows its text.
        for (const LogLine& line : log.GetLines()) {
            EXPECT_LT(line.level, LogLevel::Error) << line.text;
        }
    }
}

// A name that looks like markup has to appear letter by letter, with its tags, instead of changing
// the size of the text.
TEST_F(SpoiltRecords, NamesAreShownAsTheyAreWritten) {
    career::PlayerData::Instance()->companyName = "<size=200>Big</size>";
    career::PlayerData::Save();
    OpenMenu();
    EXPECT_TRUE(Sees("<size=200>Big</size>"));
}

} // namespace menus
