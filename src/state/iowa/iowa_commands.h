#pragma once
// Window: the commands of Iowa's menu, SRI.

void ImportEnrollmentHistoryPriorYear();
void AssignSeniorsDiplomaCategory_IA();
void DropAGradeCommand_IA();
void RunEnrollmentPreview_IA();
void CreateDeptOfEducationFile_IA();
void ExportStudentIDFileCommand_IA();
void ImportStudentIDs_IA();
void CreateIowaTestingBarCodeFile();
void CombineBarCodeFiles_IA();
