#pragma once
// Codes of English learners, homeless students and the state of birth.
#include "session/codes/code_table.h"

extern const CodeTable ELLStatus, ELLPlacementInstrument, ELLInstructionalProgram, ELLPlacementProficiency,
    ELLServed_WI, LEPDuration, RedesignatedEnglishFluent, HomelessStatus, UnaccompaniedYouth, HomelessServedMV,
    BirthState_WI;

// ELLStatus: its combo boxes store the position less one. Wisconsin's first row is so stored as 0, has the code 7, and
// no text stands for 0.
bool IsEnglishLearner_ELLStatus(int code);  // in Iowa alone

// What combo boxes offer to a student who has this code: in Iowa a short list, unless it lacks the code.
const CodeList& ELLPlacementInstrumentFor(int code);
const CodeList& ELLInstructionalProgramFor(int code);
