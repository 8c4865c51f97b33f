/*
 * Supplies the French messages that go with an analysis: what to choose first, that it is running,
 * and how it ended. It also covers login, module loading and the points a registration needs.
 */
import type { LanguagePack } from '../LanguagePack'

/**
 * ANALYSING, ANALYSIS_START and BEING_ANALYZED share one French text, so tell these states apart
 * by key. The point counts stand inside the texts: at least 4 for a line, at least 7 for
 * quadratic, 2 for a rectangle, 1 for an offset.
 */
export const Analyst_Prompt: LanguagePack['Analyst_Prompt'] = {
  ANALYSING: 'Analyse en cours',
  ANALYSIS_START: 'Analyse en cours',
  ANALYSIS_SUCCESS: 'Analyse réussie',
  ANALYSIS_FAIL: "Échec de l'analyse",
  PLEASE_SELECT_A_REGION: 'Sélectionnez une zone',
  SELECT_DATA_SOURCE_FIRST: "Sélectionnez d'abord une source de données",
  SELECT_DATA_SET_FIRST: "Sélectionnez d'abord un jeu de données",
  PLEASE_CONNECT_TO_TOLVIK: "Connectez-vous d'abord à Tolvik",
  PLEASE_CHOOSE_INPUT_METHOD: "Choisissez un type d'entrée",
  PLEASE_CHOOSE_DATASET: 'Choisissez un jeu de données',
  LOGIN_TOLVIK_FAILED:
    "Échec de la connexion à Tolvik, veuillez vérifier l'adresse IP, le nom d'utilisateur et le mot de passe",
  BEING_ANALYZED: 'Analyse en cours',
  ANALYZING_FAILED: "L'analyse a échoué",
  LOADING_MODULE: 'Chargement du module en cours',
  LOADING_MODULE_FAILED: 'Échec du chargement du module, veuillez vérifier le jeu de données',
  TWO_NODES_ARE_CONNECTED: 'Les deux nœuds sont reliés',
  TWO_NODES_ARE_NOT_CONNECTED: 'Les deux nœuds ne sont pas reliés',
  NOT_FIND_SUITABLE_PATH: "Aucun itinéraire adapté n'a été trouvé",
  REGISTRATION_LINE_POINTS: 'Placez au moins 4 points de calage',
  REGISTRATION_QUADRATIC_POINTS: 'Placez au moins 7 points de calage',
  REGISTRATION_RECTANGLE_POINTS: 'Placez 2 points de calage',
  REGISTRATION_OFFSET_POINTS: 'Placez 1 point de calage',
  REGISTRATION_POINTS_NUMBER_ERROR: 'Le nombre de points de calage ne correspond pas',
}
