#pragma once
// CloudShares: who has written which copies of a record, as far as one knows. Whoever knows of no newer one has nothing
// to tell.

#include "game/liveops/cloud/CloudFolder.h"

namespace liveops {

using CloudShares = std::vector<CloudShare>; // one for each installation

// This one's name: one for each data folder, also for two on the same machine.
std::string GetInstallation();
bool IsInstallationCopied(); // with the data folder: another one has the same name
// It gets another one, and begins anew. What it has added stays with the old one.
void ForgetInstallation();

CloudShare* FindShare(CloudShares& shares, const std::string& installation); // null when there is none
void SetShare(CloudShares& shares, CloudShare share);                        // in the place of the one with its name
bool KnowsMore(const CloudShares& one, const CloudShares& other);
void LearnShares(CloudShares& known, const CloudShares& heard);

} // namespace liveops
